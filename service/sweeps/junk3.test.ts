/*
 * Runs the third share of the junk sweep, places 2, 6, 10.
 */
import { testJunk } from './junkRequests'

testJunk(3)
