/*
 * Tests which typed data is accepted for signing. The cases replace parts of one valid release,
 * and the expected word tells whether the context or the schema check must refuse it.
 */
import { expect, it } from 'vitest';
import { parseVornTypedData, VORN_TYPED_DATA_SCHEMAS } from '.';

const fields = VORN_TYPED_DATA_SCHEMAS.PositionRelease;
const domain = { name: 'VORN Platform', version: '1', chainId: 10, salt: `0x${'aB'.repeat(32)}` };
const release = { types: { PositionRelease: fields }, primaryType: 'PositionRelease', domain, message: {} };
const parse = (changes: object) => parseVornTypedData({ ...release, ...changes }, 'PositionRelease', { chainId: 10 });

it('keeps only the four known fields of a domain', () => {
  // The additional contract address is accepted but missing from the result, which therefore
  // equals the release without it.
  expect(parse({ domain: { ...domain, verifyingContract: `0x${'7'.repeat(40)}` } })).toEqual(release);
});

// Without its last character, the salt has 63 hex digits instead of 64. The reversed fields are
// all correct, and only their order is refused.
it.each([
  ['another form', { primaryType: 'Permit' }, 'context'],
  ['another name', { domain: { ...domain, name: 'VORN Platform ' } }, 'context'],
  ['a version that is a number', { domain: { ...domain, version: 1 } }, 'context'],
  ['another chain', { domain: { ...domain, chainId: 1 } }, 'context'],
  ['a short salt', { domain: { ...domain, salt: domain.salt.slice(0, -1) } }, 'context'],
  ['a field less', { types: { PositionRelease: fields.slice(1) } }, 'schema'],
  ['another order', { types: { PositionRelease: [...fields].reverse() } }, 'schema'],
])('refuses %s', (_, changes, part) => {
  expect(() => parse(changes)).toThrow(`${part} is invalid`);
});
