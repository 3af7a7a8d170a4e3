import type { BridgeToken } from '@nembra/bridge-controller';
import { useState } from 'react';
import {
  formatFiatInputAmount,
  formatTokenInputAmountFromFiat,
  readTypedAmount,
  takeShareOfBalance,
} from '~/util/swaps';
import { getTokenKey } from '../tokens/identity';

export type Denomination = 'fiat' | 'token';

type AmountInputs = {
  sourceToken: BridgeToken | undefined;
  fiatRate: number | undefined;
  /** In whole tokens. */
  balance: string | undefined;
  /** The part of the balance kept for the fee, when the native coin is sold. */
  reserve: string | undefined;
};

/** The typed amount (in fiat or in tokens) and the resulting amount of the sold token. */
export function useTradeAmount({ sourceToken, fiatRate, balance, reserve }: AmountInputs) {
  const [chosen, setDenomination] = useState<Denomination>('fiat');
  const [typedText, setTypedText] = useState({ text: '', unit: '' });
  const [percent, setPercent] = useState<number>();
  const denomination: Denomination = fiatRate ? chosen : 'token';
  const decimals = sourceToken?.decimals;
  // Stored with its unit, so that 100 dollars never become 100 coins when the price or the token changes.
  const unitOf = (next: Denomination) => (next === 'fiat' || !sourceToken ? next : getTokenKey(sourceToken));
  const text = typedText.unit === unitOf(denomination) ? typedText.text : '';
  const setText = (next: string, nextDenomination = denomination) =>
    setTypedText({ text: next, unit: unitOf(nextDenomination) });

  const ofBalance = percent === undefined ? undefined : takeShareOfBalance({ balance, percent, reserve, decimals });
  const typed =
    denomination === 'fiat'
      ? formatTokenInputAmountFromFiat({ fiatAmount: text, tokenFiatRate: fiatRate, tokenDecimals: decimals })
      : readTypedAmount(text)?.toFixed();
  const sourceAmount = ofBalance ?? typed;
  const inDenomination = (amount: string | undefined, next: Denomination) =>
    (next === 'fiat' ? formatFiatInputAmount(amount, fiatRate) : amount) ?? '';

  return {
    denomination,
    text: ofBalance === undefined ? text : inDenomination(ofBalance, denomination),
    sourceAmount,
    percent,
    fiatAmount: formatFiatInputAmount(sourceAmount, fiatRate),
    type(next: string) {
      setPercent(undefined);
      setDenomination(denomination);
      setText(next);
    },
    takePercent: setPercent,
    /** The amount is always in the user's currency. */
    takeFiat(amount: number) {
      setPercent(undefined);
      setDenomination('fiat');
      setText(String(amount), 'fiat');
    },
    toggle() {
      const next = denomination === 'fiat' ? 'token' : 'fiat';
      if (percent === undefined) setText(inDenomination(sourceAmount, next), next);
      setDenomination(next);
    },
    clear() {
      setPercent(undefined);
      setText('');
    },
  };
}
