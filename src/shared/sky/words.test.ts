/*
 * Checks the tables of winds and skies at their borders, where a neighbouring row would give
 * another name.
 */
import { expect, test } from 'vitest'
import { kmh } from '../unitFactors'
import { skyLongName, skyShortName, windDirectionName, windGradeDescription, windGradeOf } from './words'

test.each([
  [0, 1, '风平浪静'],
  [2, 1, '风平浪静'],
  [2.01, 1, '微风徐徐'],
  [36, 5, '风力强劲'],
  [220, 17, '超强台风'],
  [220.5, 18, '极强台风'],
])('a wind of %d km/h has grade %d', (speed, grade, description) => {
  expect(windGradeOf(speed * kmh)).toBe(grade)
  expect(windGradeDescription(speed * kmh)).toBe(description)
})

// 337.6 lies past the last row and falls back to north; 405 turns into 45 and -90 into 270.
test.each([
  [0, '北风'],
  [22.5, '北风'],
  [22.6, '东北风'],
  [337.6, '北风'],
  [360, '北风'],
  [380, '北风'],
  [405, '东北风'],
  [-90, '西风'],
])('a wind from %d° is a %s', (degrees, name) => expect(windDirectionName(degrees)).toBe(name))

test('a code is a sky only as it is written', () => {
  expect([skyShortName('CLEAR_DAY'), skyLongName('CLEAR_DAY')]).toEqual(['晴', '晴天'])
  // Plain objects inherit a constructor, so a lookup that didn't ask for own keys would find
  // something.
  expect([skyShortName('clear_day'), skyShortName(''), skyShortName('constructor')]).toEqual([
    undefined,
    undefined,
    undefined,
  ])
})
