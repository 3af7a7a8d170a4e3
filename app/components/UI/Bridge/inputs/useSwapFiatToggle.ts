import {
  type BridgeToken,
  FeatureId,
  getRequestParams,
  getSwapType,
  type InputPrimaryDenomination,
  UnifiedSwapBridgeEventName,
} from '@nembra/bridge-controller';
import { useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectControllerFields, selectDestToken } from '~/selectors/bridge';
import { playSelection } from '~/util/haptics';
import { getDecimalChainId } from '~/util/networks';
import { formatFiatInputAmount, formatTokenInputAmountFromFiat } from '~/util/swaps';
import { useSwapHaptics } from '../useSwapHaptics';
import { MAX_INPUT_LENGTH, normalizeSourceAmountToMaxLength } from './normalizeSourceAmountToMaxLength';

type FiatToggle = {
  sourceToken: BridgeToken | undefined;
  /** In whole tokens. */
  sourceAmount: string | undefined;
  tokenFiatRate: number | undefined;
  /** Called with an amount in whole tokens. */
  onAmountChange(amount: string | undefined): void;
};

/** Lets the user type the amount in tokens or in their currency. The trade always uses the token amount. */
export function useSwapFiatToggle({ sourceToken, sourceAmount, tokenFiatRate, onAmountChange }: FiatToggle) {
  const destToken = useSelector(selectDestToken);
  const denomination = useSelector(selectControllerFields).inputPrimaryDenomination ?? 'token_amount';
  const hasSwapHaptics = useSwapHaptics();
  const previous = useRef<InputPrimaryDenomination>(denomination);
  /** The typed fiat text and its token amount. The token amount can also change without typing. */
  const [typed, setTyped] = useState<{ text: string; amount: string | undefined }>();
  const canToggle = Boolean(tokenFiatRate);
  const isFiatMode = denomination === 'fiat_value' && canToggle;

  const changeDenomination = (next: InputPrimaryDenomination) => {
    const last = previous.current;
    previous.current = next;
    const { BridgeController } = EngineHolder.context;
    BridgeController.setInputPrimaryDenomination(next);
    if (last === next) return;
    const change = { previousPrimaryDenomination: last, nextPrimaryDenomination: next, sourceToken, destToken };
    BridgeController.trackUnifiedSwapBridgeEvent(
      UnifiedSwapBridgeEventName.FiatCryptoToggleClicked,
      getFiatToggleEventProperties(change),
    );
  };

  return {
    isFiatMode,
    canToggle,
    text: !isFiatMode
      ? sourceAmount && fitIntoCard(sourceAmount)
      : typed && typed.amount === sourceAmount
        ? typed.text
        : formatFiatInputAmount(sourceAmount, tokenFiatRate),

    onType(text: string): void {
      if (!isFiatMode) {
        setTyped(undefined);
        onAmountChange(text || undefined);
        return;
      }
      const tokenDecimals = sourceToken?.decimals;
      const amount = formatTokenInputAmountFromFiat({ fiatAmount: text, tokenFiatRate, tokenDecimals });
      setTyped({ text, amount });
      onAmountChange(amount);
    },

    toggle(): void {
      if (!canToggle) return;
      if (hasSwapHaptics) void playSelection();
      // The token amount stays, and the fiat text is recalculated from it.
      setTyped(undefined);
      changeDenomination(isFiatMode ? 'token_amount' : 'fiat_value');
    },
  };
}

/** Only a maximum can be longer than the card. Typed text stays as it is. */
const fitIntoCard = (amount: string) =>
  amount.length > MAX_INPUT_LENGTH ? normalizeSourceAmountToMaxLength(amount, MAX_INPUT_LENGTH) : amount;

export function getFiatToggleEventProperties({
  previousPrimaryDenomination,
  nextPrimaryDenomination,
  sourceToken,
  destToken,
}: {
  previousPrimaryDenomination: InputPrimaryDenomination;
  nextPrimaryDenomination: InputPrimaryDenomination;
  sourceToken: BridgeToken | undefined;
  destToken: BridgeToken | undefined;
}): Record<string, unknown> {
  const [srcChainId, destChainId] = [sourceToken, destToken].map((token) => token && getDecimalChainId(token.chainId));
  const request = {
    srcChainId,
    srcTokenAddress: sourceToken?.address,
    destChainId,
    destTokenAddress: destToken?.address,
  };
  return {
    ...(sourceToken && getRequestParams(request, destToken?.securityData?.type ?? null)),
    swap_type: getSwapType(srcChainId ?? '', destChainId),
    previous_primary_denomination: previousPrimaryDenomination,
    new_primary_denomination: nextPrimaryDenomination,
    token_symbol_source: sourceToken?.symbol ?? '',
    token_symbol_destination: destToken?.symbol ?? null,
    feature_id: FeatureId.UNIFIED_SWAP_BRIDGE,
  };
}
