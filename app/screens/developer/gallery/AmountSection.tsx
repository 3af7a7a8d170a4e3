/*
 * Shows amount figures beside a working keyboard. One string of state feeds the money figure, the
 * keyboard and the round sums, so typing and quick picks stay in step.
 */
import { useState } from 'react';
import { AmountFigure, AmountKeyboard } from '~/components/UI/AmountEntry';
import { withCurrencySign } from '~/util/amounts';
import { Sample } from './Sample';

export function AmountSection() {
  const [value, setValue] = useState('250');
  // Selection compares strings: '250' marks the third sum, while '250.00' marks none. Submitting
  // empties the value, and since Number('') is 0, the submit button is then disabled.
  const sums = ['50', '100', '250', '500'].map((sum) => ({
    label: withCurrencySign(sum),
    isSelected: value === sum,
    onPress: () => setValue(sum),
  }));
  return (
    <>
      <Sample name="In a token, at rest and with a fault">
        <AmountFigure text="0.5" unit="ETH" hasCaret={false} />
        <AmountFigure text="123456789.12" unit="USDC" hasCaret={false} hasError />
      </Sample>
      <Sample name="In money, with round sums">
        <AmountFigure text={value} prefix="$" />
        <AmountKeyboard
          value={value}
          decimals={2}
          onChange={(typed) => setValue(typed.value)}
          quickAmounts={sums}
          submitLabel="Review"
          submitDisabled={!Number(value)}
          onSubmit={() => setValue('')}
        />
      </Sample>
    </>
  );
}
