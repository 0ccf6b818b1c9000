/*
 * Runs both validators over tables of typed texts, where null stands for no complaint and a
 * pattern for the message expected.
 */
import { expect, test } from 'vitest'
import { ibanProblem, taxNumberProblem } from './requisites'

// The fifth row swaps the last two digits of a valid IBAN: still 29 characters and all digits, so
// just the checksum can catch it.
test.each([
  ['', null],
  ['UA213223130000026007233566001', null],
  [' ua21 3223 1300 0002 6007 2335 6600 1 ', null],
  ['IBAN: UA21 3223 1300 0002 6007 2335 6600 1', null],
  ['UA213223130000026007233566010', /контрольні/],
  ['UA21322313000002600723356600', /29 знаків, а тут 28/],
  ['UA21322313000002600723356600O', /лише цифри/],
  ['PL61109010140000071219812874', /починається з UA/],
])('IBAN %s', (text, problem) => {
  problem ? expect(ibanProblem(text)).toMatch(problem) : expect(ibanProblem(text)).toBeNull()
})

test.each([
  ['', true],
  ['12345678', true],
  ['1234567890', true],
  ['СЮ123456', true],
  ['1234567', false],
  ['12345678901', false],
  ['UA123456', false],
])('tax number %s', (text, isRight) => expect(taxNumberProblem(text) === null).toBe(isRight))
