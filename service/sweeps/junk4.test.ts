/*
 * Runs the fourth share of the junk sweep, places 3, 7, 11.
 */
import { testJunk } from './junkRequests'

testJunk(4)
