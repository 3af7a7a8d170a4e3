/*
 * Compares addresses, headers, orders and batches made by this package with those of the venue's
 * own client libraries, for the same owner and the same input. The clock is frozen and the
 * platform replaced before each test, because timestamps and deadlines are part of what is signed.
 * The last test has no counterpart in those libraries and checks the deadline of a fee permit
 * alone.
 */
import { buildDepositWalletBatchRequest, deriveDepositWallet, deriveSafe } from '@polymarket/builder-relayer-client';
import {
  type Chain,
  createL1Headers,
  createL2Headers,
  OrderBuilder,
  orderToJsonV2,
  Side as VenueSide,
} from '@polymarket/clob-client-v2';
import { createWalletClient, type Hex, http, toHex } from 'viem';
import { polygon } from 'viem/chains';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { SignatureType, UtilsSide } from '../constants';
import { type OrderPreview, Side } from '../types/account';
import { getL1Headers, getL2Headers } from './clobAuth';
import { MATIC_CONTRACTS_V2 } from './contracts';
import { executeDepositWalletBatch } from './depositWallet';
import { DEPOSIT_WALLET_FACTORY_ADDRESS, deriveDepositWalletUupsAddress } from './depositWalletAddress';
import { buildClobOrder, buildProtocolUnsignedOrder, signProtocolOrder } from './order';
import { setPolymarketPlatform } from './platform';
import { POLYMARKET_V2_PROTOCOL } from './protocol';
import { computeProxyAddress, createPermit2FeeAuthorization, SAFE_FACTORY_ADDRESS } from './safe';
import { createTestOwner } from './testOwner';

const POLYGON = 137 as Chain;
const PHONE_TIME_MS = 1_798_000_000_000;
/** The phone's clock is twenty minutes slow. */
const CHAIN_TIME_S = PHONE_TIME_MS / 1000 + 1200;
const builderCode: Hex = `0x${'b1'.repeat(32)}`;

/**
 * Both sides sign with the same account, otherwise their signatures could not be equal.
 */
function createOwner() {
  const { account, signer } = createTestOwner();
  return { signer, client: createWalletClient({ account, chain: polygon, transport: http() }) };
}

beforeEach(() => {
  // Time stands still, so headers that are made one after the other carry the same timestamp.
  vi.useFakeTimers({ now: PHONE_TIME_MS });
  setPolymarketPlatform({
    endpoints: { CLOB_RELAYER: 'http://relayer.test' } as never,
    isAllowed: () => true,
    reportError: () => {},
    builderCode,
    // Every request gets this block as its answer, which suffices where only the chain's time is
    // needed.
    askPolygon: async () => ({ number: '0x1', timestamp: toHex(CHAIN_TIME_S) }),
  });
});
afterEach(() => {
  // Brings back the real clock and the real `fetch`, so that no later test meets the replacements.
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

describe('agrees with the venue’s own clients on', () => {
  it('the wallets of an owner', () => {
    const { address } = createOwner().signer;
    // Only the venue's function is told the implementation. Ours gets just the owner, so what it
    // assumes has to lead to the same address.
    const implementation = '0x58CA52ebe0DadfdF531Cde7062e76746de4Db1eB';
    expect(computeProxyAddress(address)).toBe(deriveSafe(address, SAFE_FACTORY_ADDRESS));
    expect(deriveDepositWalletUupsAddress(address)).toBe(
      deriveDepositWallet(address, DEPOSIT_WALLET_FACTORY_ADDRESS, implementation),
    );
  });

  it('the headers of both authentication levels', async () => {
    const { signer, client } = createOwner();
    const timestamp = Math.floor(Date.now() / 1000);
    expect(await getL1Headers({ signer })).toEqual(await createL1Headers(client, POLYGON, 0, timestamp));

    // The secret contains `-` and `_`, which belong to the URL-safe alphabet of base64, so both
    // sides have to read that alphabet alike.
    const creds = { key: 'id', secret: 'c2VjcmV0LXdpdGgtL18-Pz8_YQ==', passphrase: 'words' };
    const apiKey = { apiKey: creds.key, secret: creds.secret, passphrase: creds.passphrase };
    for (const args of [
      { method: 'GET', requestPath: '/balance-allowance/update' },
      { method: 'POST', requestPath: '/order', body: '{"a":"ä"}' },
    ]) {
      // One request has no body, and the other has a letter outside ASCII, so its signature also
      // depends on how text becomes bytes.
      expect(await getL2Headers({ l2HeaderArgs: args, address: signer.address, apiKey, timestamp })).toEqual(
        await createL2Headers(client, creds, args, timestamp),
      );
    }
  });

  // The three cases cover both sides, both exchanges and both kinds of wallet, but not every
  // combination.
  it.each([
    { side: Side.BUY, negRisk: false, signatureType: SignatureType.POLY_1271 },
    { side: Side.SELL, negRisk: true, signatureType: SignatureType.POLY_1271 },
    { side: Side.BUY, negRisk: true, signatureType: SignatureType.POLY_GNOSIS_SAFE },
  ])('an order: $side, $signatureType, negative risk $negRisk', async ({ side, negRisk, signatureType }) => {
    const { signer, client } = createOwner();
    // A deposit wallet is named as maker and as signer of its order. With a Safe, the wallet is
    // the maker and the owner is the signer.
    const isDepositWallet = signatureType === SignatureType.POLY_1271;
    const makerAddress = isDepositWallet
      ? deriveDepositWalletUupsAddress(signer.address)
      : computeProxyAddress(signer.address);
    // At a price of 0.5, a purchase for 20.07 dollars brings 40.14 shares, and a sale of 20.07
    // shares brings 10.035 dollars.
    const preview: OrderPreview = {
      marketId: '1',
      outcomeId: '0x1',
      outcomeTokenId: '1234567890123456789012345678901234567890',
      timestamp: 0,
      side,
      sharePrice: 0.5,
      maxAmountSpent: 20.07,
      minAmountReceived: side === Side.BUY ? 40.14 : 10.035,
      slippage: 0,
      tickSize: 0.01,
      minOrderSize: 5,
      negRisk,
      feeRateBps: '0',
    };
    const order = buildProtocolUnsignedOrder({
      protocol: POLYMARKET_V2_PROTOCOL,
      preview,
      makerAddress,
      signerAddress: isDepositWallet ? makerAddress : signer.address,
      signatureType,
    });
    const verifyingContract = negRisk ? MATIC_CONTRACTS_V2.negRiskExchange : MATIC_CONTRACTS_V2.exchange;
    const signature = await signProtocolOrder({ signer, protocol: POLYMARKET_V2_PROTOCOL, order, verifyingContract });

    // The client derives its salt from these two, and writes the time in milliseconds.
    vi.spyOn(Math, 'random').mockReturnValue(1);
    // With 1 as the random number, this time becomes the client's salt, which then equals ours.
    vi.spyOn(Date, 'now').mockReturnValue(order.salt);
    const builder = new OrderBuilder(client, POLYGON, signatureType as never, makerAddress);
    const wish = { tokenID: preview.outcomeTokenId, amount: 20.07, price: 0.5, side: VenueSide[side], builderCode };
    const theirs = (await builder.buildMarketOrder(wish, { tickSize: '0.01', negRisk }, 2)) as never;
    vi.restoreAllMocks();
    const { timestamp, ...expected } = orderToJsonV2(theirs, 'key', 'FOK' as never).order;
    expect(timestamp).toBe(String(order.salt));
    // The client's order carries the mocked time. Ours takes it over and is signed again, since
    // signatures for different times would differ.
    const sameTime = { ...order, timestamp };
    const request = { signer, protocol: POLYMARKET_V2_PROTOCOL, order: sameTime, verifyingContract };
    const ours = buildClobOrder({
      order: sameTime,
      signature: await signProtocolOrder(request),
      owner: 'key',
      orderType: 'FOK',
    });
    // Going through JSON drops undefined fields and leaves what would be transmitted.
    expect(JSON.parse(JSON.stringify(ours.order))).toEqual({ ...JSON.parse(JSON.stringify(expected)), timestamp });
    // A Safe order has a plain signature of 65 bytes, which is 132 characters with the '0x'. For a
    // deposit wallet the parts add up to 317 bytes, or 636 characters.
    expect(signature).toHaveLength(isDepositWallet ? 2 + 2 * (65 + 32 + 32 + 186 + 2) : 132);
    expect(order.side).toBe(side === Side.BUY ? UtilsSide.BUY : UtilsSide.SELL);
  });

  it('a batch of a deposit wallet', async () => {
    const { signer, client } = createOwner();
    const walletAddress = deriveDepositWalletUupsAddress(signer.address);
    const calls = [{ target: MATIC_CONTRACTS_V2.collateral as Hex, value: '0', data: '0x1234' as Hex }];
    const sent: { path: string; body?: unknown }[] = [];
    // Records each request and gives one answer for all of them: it has a nonce for whoever asks
    // for one, and an id for the submission.
    vi.stubGlobal('fetch', async (_url: string, { body }: { body: string }) => {
      sent.push(JSON.parse(body));
      return new Response(JSON.stringify({ nonce: '7', transactionID: 'one' }));
    });
    await executeDepositWalletBatch({ signer, walletAddress, calls });
    // The batch is valid for ten minutes by the chain's clock, not the phone's.
    const deadline = String(CHAIN_TIME_S + 600);
    const { createAbstractSigner } = await import('@polymarket/builder-abstract-signer');
    const args = { from: signer.address, chainId: POLYGON, walletAddress, nonce: '7', deadline, calls };
    const config = { DepositWalletFactory: DEPOSIT_WALLET_FACTORY_ADDRESS, DepositWalletImplementation: '0x' };
    // Only the last request is compared, which is the submission.
    expect(sent.at(-1)).toEqual({
      path: '/submit',
      method: 'POST',
      body: await buildDepositWalletBatchRequest(createAbstractSigner(POLYGON, client), args, config),
    });
  });
});

it('lets a fee be collected for an hour by the time of the chain', async () => {
  const { signer } = createOwner();
  const safeAddress = computeProxyAddress(signer.address);
  const { authorization } = await createPermit2FeeAuthorization({
    safeAddress,
    signer,
    amount: 1n,
    spender: safeAddress,
  });
  // The chain is 1200 seconds ahead of the phone, so a deadline taken from the phone's clock would
  // be too small and fail here.
  expect(authorization.permit.deadline).toBe(String(CHAIN_TIME_S + 3600));
});
