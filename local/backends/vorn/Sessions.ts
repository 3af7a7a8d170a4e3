import { randomBytes, randomUUID } from 'node:crypto';
import { VornReferralErrorCode as Code, isVornAddress, type VornWalletSession } from '@nembra/vorn-protocol';
import { createSiweMessage } from 'viem/siwe';
import { getAddress, isHex, recoverMessageAddress } from 'viem/utils';
import { VORN_CHAIN_ID } from '../../chain/vornTokens';
import { NETWORK_PROFILE } from './publicConfig';
import { Refusal, unauthorized } from './refusal';

const NONCE_LIFETIME_MS = 5 * 60_000;
const ACCESS_SECONDS = 900;

type SignIn = { wallet: string; inviterWallet?: string; message: string; expiresAt: number };

const randomText = () => randomBytes(16).toString('hex');

/** Sign-ins and sessions. A nonce and a refresh token are valid once. */
export class Sessions {
  readonly #signIns = new Map<unknown, SignIn>();
  readonly #byAccessToken = new Map<unknown, { wallet: string; expiresAt: number }>();
  readonly #byRefreshToken = new Map<unknown, VornWalletSession>();

  constructor(readonly now: () => number) {}

  begin({ wallet, chainId, inviterWallet }: Record<string, unknown>, domain: string) {
    if (chainId !== VORN_CHAIN_ID) throw new Refusal(400, 'UNSUPPORTED_CHAIN');
    const address = readAddress(wallet);
    const inviter = inviterWallet === undefined ? undefined : readAddress(inviterWallet);
    if (inviter === address) throw new Refusal(422, Code.SelfInvite);

    const expiresAt = this.now() + NONCE_LIFETIME_MS;
    const message = createSiweMessage({
      domain,
      address,
      statement: inviter ? `Sign in to VORN, invited by ${inviter}.` : 'Sign in to VORN.',
      uri: `http://${domain}`,
      version: '1',
      chainId,
      nonce: randomText(),
      expirationTime: new Date(expiresAt),
    });
    const nonceId = randomUUID();
    this.#signIns.set(nonceId, { wallet: address, inviterWallet: inviter, message, expiresAt });
    return { nonceId, message };
  }

  async verify({ nonceId, message, signature }: Record<string, unknown>): Promise<SignIn> {
    const signIn = this.#signIns.get(nonceId);
    this.#signIns.delete(nonceId);
    if (!signIn || signIn.expiresAt < this.now() || message !== signIn.message || !isHex(signature))
      throw unauthorized();
    const signer = await recoverMessageAddress({ message: signIn.message, signature }).catch(() => undefined);
    if (signer !== signIn.wallet) throw unauthorized();
    return signIn;
  }

  open(wallet: string): VornWalletSession {
    const session: VornWalletSession = {
      wallet,
      chainId: VORN_CHAIN_ID,
      network: NETWORK_PROFILE,
      accessToken: randomText(),
      refreshToken: randomText(),
      tokenType: 'Bearer',
      expiresIn: ACCESS_SECONDS,
    };
    this.#byAccessToken.set(session.accessToken, { wallet, expiresAt: this.now() + ACCESS_SECONDS * 1000 });
    this.#byRefreshToken.set(session.refreshToken, session);
    return session;
  }

  renew({ refreshToken }: Record<string, unknown>, bearer: string | undefined): VornWalletSession {
    const old = this.#byRefreshToken.get(refreshToken);
    if (!old || bearer !== refreshToken) throw unauthorized();
    this.#byRefreshToken.delete(refreshToken);
    this.#byAccessToken.delete(old.accessToken);
    return this.open(old.wallet);
  }

  walletOf(bearer: string | undefined): string {
    const access = this.#byAccessToken.get(bearer);
    if (!access || access.expiresAt < this.now()) throw unauthorized();
    return access.wallet;
  }
}

function readAddress(value: unknown) {
  if (!isVornAddress(value)) throw new Refusal(422, Code.InvalidAddress);
  return getAddress(value);
}
