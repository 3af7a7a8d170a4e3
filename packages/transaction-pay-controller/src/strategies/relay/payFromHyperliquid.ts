import { type Hex, isObject, toErrorMessage } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import * as v from 'valibot';
import type { TransactionPayControllerMessenger } from '../../types';
import { askService, ServiceError } from '../../utils/askService';
import { PaymentMismatchError } from '../../utils/fitCallsToPayment';
import { isExchangeRefusal } from '../../utils/isExchangeRefusal';
import { splitSignature } from '../../utils/splitSignature';
import { deriveEIP712DomainType } from '../server/submitSignatureStep';
import type { RelayPayQuote } from './quotes';

const AuthorizeSchema = v.object({
  sign: v.object({
    domain: v.record(v.string(), v.unknown()),
    types: v.record(v.string(), v.array(v.object({ name: v.string(), type: v.string() }))),
    primaryType: v.literal('NonceMapping'),
    value: v.record(v.string(), v.unknown()),
  }),
  post: v.object({ endpoint: v.literal('/authorize'), method: v.literal('POST'), body: v.looseObject({}) }),
});
const SendSchema = v.object({
  action: v.object({
    type: v.literal('sendAsset'),
    parameters: v.object({
      hyperliquidChain: v.literal('Mainnet'),
      destination: v.string(),
      sourceDex: v.string(),
      destinationDex: v.string(),
      token: v.string(),
      amount: v.string(),
      fromSubAccount: v.optional(v.literal(''), ''),
      nonce: v.number(),
    }),
  }),
});

const DOMAIN = {
  name: 'HyperliquidSignTransaction',
  version: '1',
  chainId: 1,
  verifyingContract: '0x0000000000000000000000000000000000000000',
};
const SEND_ASSET = 'HyperliquidTransaction:SendAsset';
/** The wallet builds the signed message itself, so that a service cannot choose what the account agrees to. */
const SEND_FIELDS = [
  { name: 'hyperliquidChain', type: 'string' },
  { name: 'destination', type: 'string' },
  { name: 'sourceDex', type: 'string' },
  { name: 'destinationDex', type: 'string' },
  { name: 'token', type: 'string' },
  { name: 'amount', type: 'string' },
  { name: 'fromSubAccount', type: 'string' },
  { name: 'nonce', type: 'uint64' },
];

/** Sends dollars from the exchange to the provider with signatures only. Throws when the exchange refuses. */
export async function payFromHyperliquid(
  { original, request, sourceAmount }: RelayPayQuote,
  messenger: TransactionPayControllerMessenger,
): Promise<void> {
  const { hyperliquidUrl, relayUrl } = messenger.call('TransactionPayController:getServices');
  const { from } = request;
  const sign = (typedData: object) =>
    messenger.call('KeyringController:signTypedMessage', { from, data: JSON.stringify(typedData) }, 'V4');
  const post = (url: string, body: object) =>
    askService(url, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    });

  const sending = original.steps.filter(({ kind }) => kind === 'transaction').flatMap(({ items }) => items);
  const [deposit] = sending.map(({ data }) => v.parse(SendSchema, data).action);
  if (!deposit || sending.length !== 1) throw new PaymentMismatchError('steps');
  const { parameters } = deposit;
  const isWithin = new BigNumber(parameters.amount).lte(sourceAmount.human);
  if (!isWithin || !parameters.token.startsWith('USDC:')) throw new PaymentMismatchError('sent dollars');

  for (const { items } of original.steps.filter(({ kind }) => kind === 'signature')) {
    for (const item of items) {
      const { post: target, sign: asked } = v.parse(AuthorizeSchema, item.data);
      const { domain, primaryType, value: message } = asked;
      const types = { ...asked.types, EIP712Domain: deriveEIP712DomainType(domain) };
      const signature = await sign({ domain, types, primaryType, message });
      const url = new URL(`${relayUrl}${target.endpoint}`);
      url.searchParams.set('signature', signature);
      await post(url.href, target.body).catch((error) => {
        // Nothing has been sent yet, whatever the service answered.
        throw new Error(`The payment was not announced: ${toErrorMessage(error)}`);
      });
    }
  }

  const types = { EIP712Domain: deriveEIP712DomainType(DOMAIN), [SEND_ASSET]: SEND_FIELDS };
  const signature = await sign({ domain: DOMAIN, types, primaryType: SEND_ASSET, message: parameters });
  const answer = await post(`${hyperliquidUrl}/exchange`, {
    action: { type: deposit.type, signatureChainId: '0x1', ...parameters },
    nonce: parameters.nonce,
    signature: splitSignature(signature as Hex),
  });
  if (isObject(answer) && answer.status === 'ok') return;
  if (isExchangeRefusal(answer)) {
    throw new ExchangeRefusal(`The exchange refuses the payment: ${JSON.stringify(answer)?.slice(0, 300)}`);
  }
  // The exchange may or may not have accepted the payment.
  throw new ServiceError('The exchange gave no usable answer', 200);
}

export class ExchangeRefusal extends Error {
  override readonly name = 'ExchangeRefusal';
}
