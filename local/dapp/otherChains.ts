import { SolScope, TrxScope } from '@nembra/primitives';
import { ed25519 } from '@noble/curves/ed25519';
import { base58 } from '@scure/base';
import { type Provider, shorten } from './session';

type Outcome = { title: string; detail?: string };
type Session = { sessionScopes: Record<string, { accounts: string[] }> };

const MESSAGE = 'Welcome to Harbor';

declare const window: Window & { lumarin?: { multichain: Provider } };

/** Actions with accounts on non-EVM chains, through a session for several chains (CAIP-25). */
export function createOtherChainActions(): Record<string, () => Promise<Outcome>> {
  const ask = (method: string, params?: object) => {
    const { lumarin } = window;
    if (!lumarin) throw new Error('This wallet knows no sessions over several chains');
    return lumarin.multichain.request({ method, params });
  };
  /** Asks the user for an account on a chain, unless the site already has one. */
  const connect = async (scope: string): Promise<string> => {
    const held = ((await ask('wallet_getSession')) as Session).sessionScopes;
    const optionalScopes = { ...held, [scope]: { accounts: [] } };
    const { sessionScopes } = held[scope]?.accounts.length
      ? { sessionScopes: held }
      : ((await ask('wallet_createSession', { optionalScopes })) as Session);
    const account = sessionScopes[scope]?.accounts[0];
    if (!account) throw new Error('There is no account for this chain');
    return account.slice(scope.length + 1);
  };
  const sign = async (scope: string, address: string) => {
    const request = { method: 'signMessage', params: { account: { address }, message: btoa(MESSAGE) } };
    return (await ask('wallet_invokeMethod', { scope, request })) as { signature: string };
  };

  return {
    async 'Sign on Solana'() {
      const address = await connect(SolScope.Mainnet);
      const { signature } = await sign(SolScope.Mainnet, address);
      const isGood = ed25519.verify(
        base58.decode(signature),
        new TextEncoder().encode(MESSAGE),
        base58.decode(address),
      );
      if (!isGood) throw new Error('The signature is not yours');
      return { title: 'Signed on Solana and verified', detail: shorten(address) };
    },
    async 'Sign on Tron'() {
      const address = await connect(TrxScope.Mainnet);
      const { signature } = await sign(TrxScope.Mainnet, address);
      return { title: 'Signed on Tron', detail: shorten(signature) };
    },
  };
}
