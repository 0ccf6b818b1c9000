/*
 * Runs the first share of the junk sweep, places 0, 4, 8.
 */
import { testJunk } from './junkRequests'

testJunk(1)
