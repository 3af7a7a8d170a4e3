import { ARBITRUM_USDC } from '@nembra/transaction-pay-controller';
import { expect, it, vi } from 'vitest';
import type { PayToken } from '~/selectors/payTokens';
import { useCanPayFee } from './useCanPayFee';

const account = vi.hoisted(() => ({ coins: [] as object[], hasInsufficientBalance: false }));
const relay = vi.hoisted(() => ({ isSupported: false, pending: false }));
vi.mock('react-redux', () => ({ useSelector: (select: (state: object) => unknown) => select({}) }));
vi.mock('~/selectors/payTokens', () => ({ selectPayTokens: () => account.coins }));
vi.mock('~/selectors/featureFlagController/pay', () => ({ selectIsRelayExecuteEnabled: () => false }));
vi.mock('~/screens/Confirmations', () => ({
  useHasInsufficientBalance: () => account,
  useIsGaslessSupported: () => relay,
  useIsGasSponsored: () => false,
  useTransactionMetadataRequest: () => ({ chainId: '0xa4b1', txParams: { from: '0xa1' } }),
  useTransactionPayingAccount: () => '0xa1',
}));

it.each([
  { answer: 'has not answered yet', isSupported: false, pending: true, canPay: true },
  { answer: 'takes its fee in tokens', isSupported: true, pending: false, canPay: true },
  { answer: 'does not serve the network', isSupported: false, pending: false, canPay: false },
])('an account without coins can send the required token: $canPay, if the relay $answer', ({ canPay, ...answer }) => {
  Object.assign(relay, answer);
  const token = { ...ARBITRUM_USDC, chainId: '0xa4b1' } as unknown as PayToken;
  expect(useCanPayFee(token)(token)).toBe(canPay);
});

it.each([
  { coins: 'enough coins', hasInsufficientBalance: false, canPay: true },
  { coins: 'a speck of a coin', hasInsufficientBalance: true, canPay: false },
])(
  'an account with $coins can send the required token without a relay: $canPay',
  ({ canPay, hasInsufficientBalance }) => {
    Object.assign(relay, { isSupported: false, pending: false });
    Object.assign(account, { coins: [{ chainId: '0xa4b1', isNative: true }], hasInsufficientBalance });
    const token = { ...ARBITRUM_USDC, chainId: '0xa4b1' } as unknown as PayToken;
    expect(useCanPayFee(token)(token)).toBe(canPay);
  },
);
