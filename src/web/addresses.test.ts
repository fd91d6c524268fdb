import { expect, test } from 'vitest'
import { isOwnAddress, isWebAddress, leavesApp } from './addresses'

test.each([
  ['https://example.com/a?b=1', 'web'],
  ['HTTP://EXAMPLE.COM', 'web'],
  ['TEL:10086', 'another app'],
  ['weixin://dl/chat', 'another app'],
  ['javascript:alert(1)', 'nowhere'],
  ['intent://scan/#Intent;end', 'nowhere'],
  ['file:///etc/passwd', 'nowhere'],
  ['example.com/page', 'nowhere'],
  ['', 'nowhere'],
])('%j leads to: %s', (address, place) => {
  expect(isWebAddress(address) ? 'web' : leavesApp(address) ? 'another app' : 'nowhere').toBe(place)
})

test('only the very host of our pages is our own', () => {
  expect(isOwnAddress('http://localhost:8080/cloud-map/?velmar=true')).toBe(true)
  expect(isOwnAddress('http://localhost:8080.evil.com/')).toBe(false)
  expect(isOwnAddress('http://localhost:8081/')).toBe(false)
  expect(isOwnAddress('http://localhost:8080@evil.com/')).toBe(false)
})
