import { randomBytes } from 'node:crypto';
import { INTENT_ORDER_TYPES, type Intent } from '@nembra/bridge-controller';
import { type Address, type Hex, hashTypedData } from 'viem';
import { toHex } from 'viem/utils';
import { swapContracts } from '../../chain/swapPlaces';

export const INTENT_PROTOCOL = 'lockkeeper';

export type OrderMessage = {
  sellToken: Address;
  buyToken: Address;
  receiver: Address;
  sellAmount: bigint;
  buyAmount: bigint;
  validTo: number;
  appData: Hex;
  feeAmount: bigint;
  kind: string;
  partiallyFillable: boolean;
};

type Sale = Pick<OrderMessage, 'sellToken' | 'buyToken' | 'receiver' | 'sellAmount' | 'buyAmount' | 'validTo'>;

export function toOrderMessage(sale: Sale): OrderMessage {
  // Two orders with the same content would be one, and filled once.
  return { ...sale, appData: toHex(randomBytes(32)), feeAmount: 0n, kind: 'sell', partiallyFillable: false };
}

/** The hash that the owner signs is also the order's id. */
export function hashOrder(chainId: number, message: OrderMessage): Hex {
  return hashTypedData({ domain: domainOf(chainId), types: INTENT_ORDER_TYPES, primaryType: 'Order', message });
}

export function toIntent(chainId: number, from: Address, message: OrderMessage): Intent {
  const { sellToken, buyToken, receiver, validTo, appData: appDataHash, partiallyFillable } = message;
  const amounts = {
    sellAmount: String(message.sellAmount),
    buyAmount: String(message.buyAmount),
    feeAmount: String(message.feeAmount),
  };
  return {
    protocol: INTENT_PROTOCOL,
    settlementContract: swapContracts.settlement,
    order: {
      ...{ sellToken, buyToken, receiver, validTo, partiallyFillable, from, ...amounts },
      kind: 'sell',
      appData: appDataHash,
      appDataHash,
    },
    typedData: {
      types: { Order: [...INTENT_ORDER_TYPES.Order] },
      primaryType: 'Order',
      domain: domainOf(chainId),
      message: { ...message, ...amounts },
    },
  };
}

function domainOf(chainId: number) {
  return { name: 'Local Settlement', version: '1', chainId, verifyingContract: swapContracts.settlement };
}
