import type { BottomSheetRef } from '@nembra/design-system';
import { StackActions, useNavigation } from '@react-navigation/native';
import type { RefObject } from 'react';
import { Engine } from '~/core/Engine';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import type { PayToken } from '~/selectors/payTokens';
import { AppLogger } from '~/util/logger';
import { isMatchingPayToken, resolveTransactionType } from '~/util/pay';
import { openTable } from '~/util/tables';
import { useFiatPaymentChoice } from '../fiat/useFiatPaymentChoice';
import { useTransactionPayOverride, useTransactionPayToken } from '../state/payData';
import { useTransactionPayWithdraw } from '../state/payState';

const handlers = openTable('pay', 'tokenHandlers');

type Selection = {
  sheet: RefObject<BottomSheetRef | null>;
  /** How many screens to close, including the sheet itself. */
  popCount?: number;
};

export function usePayTokenSelection({ sheet, popCount = 1 }: Selection) {
  const navigation = useNavigation();
  const transaction = useTransactionMetadataRequest();
  const { payToken, setPayToken } = useTransactionPayToken();
  const { paysWithMoney, chooseMethod } = useFiatPaymentChoice();
  const isOfAnother = useTransactionPayOverride() !== undefined;
  const { isWithdraw } = useTransactionPayWithdraw();
  const byType = handlers.lines().map(([type, getHandler]) => ({ type, handle: getHandler() }));

  const type = resolveTransactionType(
    transaction,
    byType.map((line) => line.type as never),
  );
  const handler = byType.find((line) => line.type === type);

  function handlePayTokenSelection(token: PayToken): void {
    // If a feature handles the choice itself, something else may be paying by now.
    const isChosen = !paysWithMoney && !isOfAnother && !handler && isMatchingPayToken(payToken, token);
    sheet.current?.onCloseBottomSheet(() => {
      navigation.dispatch(StackActions.pop(popCount));
      if (!isChosen) void handOn(token);
    });
  }

  async function handOn(token: PayToken): Promise<void> {
    if (paysWithMoney) chooseMethod(undefined);
    if (handler) {
      handler.handle(token);
      return;
    }
    if (isWithdraw && token.balance === '0' && !token.isNative) await addToWallet(token);
    setPayToken(token);
  }

  return { handlePayTokenSelection };
}

/** Adds the token to the wallet, so that the received amount is visible. If this fails, the money still arrives. */
async function addToWallet({ address, chainId, symbol, decimals, name, image }: PayToken): Promise<void> {
  try {
    const { NetworkController, TokensController } = Engine.context;
    const networkClientId = NetworkController.findNetworkClientIdByChainId(chainId);
    await TokensController.addTokens([{ address, symbol, decimals, name, image: image || undefined }], networkClientId);
  } catch (error) {
    AppLogger.log('The token of a withdrawal could not be added', error);
  }
}
