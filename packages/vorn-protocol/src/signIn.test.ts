/*
 * Tests the checks around a sign-in: the message to be signed, the session that comes back, the
 * referral rules and the resulting binding. Each group starts from one valid value and changes a
 * single thing, so a refusal can be traced to that change. The valid value is checked as well,
 * since otherwise a check that refuses everything would pass.
 */
import { createSiweMessage } from 'viem/siwe';
import { expect, it } from 'vitest';
import { checkVornBinding, parseReferralConfig, parseVornAuthSession, requireVornSignInMessage } from '.';

const wallet = '0x58A57ed9d8d624cBD12e2C467D34787555bB1b25';
const other = '0x3061750d3dF69ef7B8d4407CB7f3F879Fd9d2398';
/**
 * The wallet is in lower case here and in mixed case in the messages, so the accepted ones also
 * show that case does not matter.
 */
const context = { domain: 'api.vorn.example', wallet: wallet.toLowerCase(), chainId: 10 };
/**
 * The changes are spread last, so they override the valid defaults.
 */
const message = (changes: object = {}) =>
  createSiweMessage({
    domain: context.domain,
    address: wallet,
    uri: `https://${context.domain}/login`,
    version: '1',
    chainId: 10,
    nonce: 'abcdef123456',
    ...changes,
  });

it.each([{}, { scheme: 'https', statement: 'Sign in.', expirationTime: new Date(), requestId: '7' }])(
  'accepts the sign-in message %j',
  (changes) => expect(() => requireVornSignInMessage(message(changes), context)).not.toThrow(),
);

it.each([
  ['another site', message({ domain: 'api.vorn.example.evil.example' })],
  ['another address to return to', message({ uri: 'https://api.vorn.example@evil.example' })],
  ['another wallet', message({ address: other })],
  ['another chain', message({ chainId: 1 })],
  ['text before it', `Sell all my tokens\n${message()}`],
  ['text behind it', `${message()}\nSell all my tokens`],
  ['a second message in its statement', message({ statement: 'X' }).replace('\nX\n', `\n${message({ chainId: 1 })}\n`)],
  ['a hash', `0x${'ab'.repeat(32)}`],
])('refuses to sign a message with %s', (_, text) => {
  expect(() => requireVornSignInMessage(text, context)).toThrow('Invalid VORN SIWE message');
});

const session = {
  wallet,
  chainId: 10,
  network: 'op',
  accessToken: 'a',
  refreshToken: 'r',
  tokenType: 'Bearer',
  expiresIn: 9,
};

it.each([{ wallet: other }, { chainId: 1 }, { network: 'OP' }, { tokenType: 'bearer' }, { expiresIn: 0 }])(
  'refuses a session with %j',
  (changes) => {
    // The unchanged session passes although the expected wallet is in lower case, and it keeps its
    // own spelling of the address.
    expect(parseVornAuthSession(session, context.wallet, 10, 'op')).toEqual(session);
    expect(() => parseVornAuthSession({ ...session, ...changes }, wallet, 10, 'op')).toThrow(
      /^Invalid VORN SIWE session$/,
    );
  },
);

// The first two cases break the agreement between mode and flag from either side. The blank root
// wallet counts as absent, so it contradicts the flag instead of being an invalid address.
it.each<[object, string]>([
  [{ mode: 'REQUIRED' }, 'Invalid VORN referral configuration'],
  [{ invitationRequired: true }, 'Invalid VORN referral configuration'],
  [{ rootWallet: 'nobody' }, 'Invalid VORN referral configuration rootWallet'],
  [{ rootWallet: '  ' }, 'Inconsistent VORN referral root configuration'],
  [{ rootConfigured: false }, 'Inconsistent VORN referral root configuration'],
  [{ maxDepth: 1.5 }, 'Invalid VORN referral configuration maxDepth'],
  [{ immutableBindings: 'true' }, 'VORN referral bindings must be immutable'],
])('refuses referral rules with %j', (changes, error) => {
  const rules = {
    invitationRequired: false,
    mode: 'OPTIONAL',
    inputType: 'EVM_WALLET_ADDRESS',
    chainId: 10,
    network: 'op',
    rootConfigured: true,
    rootWallet: ` ${other} `,
    maxDepth: 3,
    policyVersion: '1',
    immutableBindings: true,
  };
  // The spaces around the address in the rules are removed.
  expect(parseReferralConfig(rules).rootWallet).toBe(other);
  // The anchors matter: 'Invalid VORN referral configuration' is also the beginning of the errors
  // for `rootWallet` and `maxDepth`, and would match those too.
  expect(() => parseReferralConfig({ ...rules, ...changes })).toThrow(new RegExp(`^${error}$`));
});

it.each([{ isRoot: true }, { immutable: false }, { bound: false }, { inviterWallet: wallet }])(
  'refuses a binding with %j, which differs from the request',
  (changes) => {
    const profile = {
      wallet,
      chainId: 10,
      network: 'op',
      inviterWallet: other,
      bound: true,
      isRoot: false,
      immutable: true,
    };
    // No invitation is required, so the refusals below can only come from the comparison with the
    // requested inviter.
    const wish = { inviter: other.toLowerCase(), isInvitationRequired: false };
    checkVornBinding(profile, wish);
    expect(() => checkVornBinding({ ...profile, ...changes }, wish)).toThrow('does not match the requested inviter');
  },
);
