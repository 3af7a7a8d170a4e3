import { expect, it } from 'vitest';
import { splitHost } from './splitHost';

it.each([
  ['', 'harbor.example'],
  ['app.', 'harbor.example'],
  ['harbor.example.', 'thief.com'],
  ['shop.', 'harbor.co.uk'],
  ['', 'harbor.github.io'],
  ['', '127.0.0.1:8787'],
  ['', 'localhost'],
])('splits a host into "%s" and "%s"', (prefix, domain) => {
  expect(splitHost(prefix + domain)).toEqual({ prefix, domain });
});
