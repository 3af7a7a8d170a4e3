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
  /** The whole balance of the native coin is sent, so the amount follows the fee. */
  maxValueMode: boolean;
};

export type SendContextValue = {
  asset?: SendAsset;
  chainId?: Hex;
  fromAccount?: InternalAccount;
  predefinedRecipient?: PredefinedRecipient;
  /** The amount that a payment link requests of its asset, in whole units as decimal text. */
  requestedAmount?: string;
  amount?: SendAmount;
  /** Also clears the amount, which was meant for the previous asset. */
  updateAsset(asset: SendAsset): void;
  updateAmount(amount: SendAmount): void;
};

type Draft = { opened?: SendAsset; asset?: SendAsset; amount?: SendAmount };

const SendContext = createContext<SendContextValue | undefined>(undefined);

/** Keeps the choices of one send while its screens are open. */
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

/** Depends on the asset's chain or, before one is chosen, on the recipient. Both are false while neither is known. */
export function useSendType(): { isEvmSendType: boolean; isNonEvmSendType: boolean } {
  const { asset, chainId, predefinedRecipient } = useSendContext();
  const isEvmSendType = asset ? chainId !== undefined : predefinedRecipient?.chainType === ChainType.EVM;
  return { isEvmSendType, isNonEvmSendType: !isEvmSendType && (asset ?? predefinedRecipient) !== undefined };
}

export function useSendMetricsContext(): { accountType?: string; chainId?: string; chainIdCaip?: string } {
  const { asset, chainId, fromAccount } = useSendContext();
  const chainIdCaip = asset?.chainId && formatChainIdToCaip(asset.chainId);
  return { accountType: fromAccount?.type, chainId, chainIdCaip };
}
