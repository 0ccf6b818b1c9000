/*
 * Runs the second share of the junk sweep, places 1, 5, 9.
 */
import { testJunk } from './junkRequests'

testJunk(2)
