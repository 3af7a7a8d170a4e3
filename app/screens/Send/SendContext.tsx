import { formatChainIdToCaip, type Hex, type InternalAccount, isHex, isNonEvmChainId } from '@nembra/primitives';
import { useRoute } from '@react-navigation/native';
import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import {
  selectSelectedAccountGroupEvmInternalAccount,
  selectSelectedInternalAccountByScope,
} from '~/selectors/accountTreeController';
import { ChainType, type PredefinedRecipient, type SendAsset, type SendParams } from './types';

export type SendAmount = {
  /** In whole units, as decimal text. */
  value: string;
  /** Everything of the network's coin: the amount follows the fee. */
  maxValueMode: boolean;
};

export type SendContextValue = {
  asset?: SendAsset;
  chainId?: Hex;
  fromAccount?: InternalAccount;
  predefinedRecipient?: PredefinedRecipient;
  /** What a payment link asks for, of the asset that it names. In whole units, as decimal text. */
  requestedAmount?: string;
  amount?: SendAmount;
  /** Forgets the amount, which was one of another asset. */
  updateAsset(asset: SendAsset): void;
  updateAmount(amount: SendAmount): void;
};

type Draft = { opened?: SendAsset; asset?: SendAsset; amount?: SendAmount };

const SendContext = createContext<SendContextValue | undefined>(undefined);

/** Keeps what has been chosen for one send, for as long as its screens are open. */
export function SendContextProvider({ children }: { children: ReactNode }) {
  const { params } = (useRoute().params ?? {}) as { params?: SendParams };
  const { asset: opened, predefinedRecipient, amount: requestedAmount } = params ?? {};
  const evmAccount = useSelector(selectSelectedAccountGroupEvmInternalAccount);
  const findAccount = useSelector(selectSelectedInternalAccountByScope);
  const [draft, setDraft] = useState<Draft>({ opened, asset: opened });
  if (draft.opened !== opened) setDraft({ opened, asset: opened });
  const scope = draft.asset?.chainId;
  const fromAccount = scope && isNonEvmChainId(scope) ? findAccount(scope) : evmAccount;

  const value = useMemo(
    (): SendContextValue => ({
      asset: draft.asset,
      amount: draft.amount,
      chainId: isHex(draft.asset?.chainId) ? draft.asset.chainId : undefined,
      fromAccount,
      predefinedRecipient,
      requestedAmount: draft.asset === opened ? requestedAmount : undefined,
      updateAsset: (asset) => setDraft({ opened, asset }),
      updateAmount: (amount) => setDraft((present) => ({ ...present, amount })),
    }),
    [draft, fromAccount, opened, predefinedRecipient, requestedAmount],
  );
  return <SendContext value={value}>{children}</SendContext>;
}

export function useSendContext(): SendContextValue {
  const context = useContext(SendContext);
  if (!context) throw new Error('The screens of a send must stand inside Send');
  return context;
}

/** The asset tells the kind of chain; before one is chosen, the recipient does. Neither holds while both are open. */
export function useSendType(): { isEvmSendType: boolean; isNonEvmSendType: boolean } {
  const { asset, chainId, predefinedRecipient } = useSendContext();
  const isEvmSendType = asset ? chainId !== undefined : predefinedRecipient?.chainType === ChainType.EVM;
  return { isEvmSendType, isNonEvmSendType: !isEvmSendType && (asset ?? predefinedRecipient) !== undefined };
}

/** What the events of a send say about it. */
export function useSendMetricsContext(): { accountType?: string; chainId?: string; chainIdCaip?: string } {
  const { asset, chainId, fromAccount } = useSendContext();
  const chainIdCaip = asset?.chainId && formatChainIdToCaip(asset.chainId);
  return { accountType: fromAccount?.type, chainId, chainIdCaip };
}
