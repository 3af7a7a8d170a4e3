/*
 * Lets the user enter an amount on a keypad, checks it against the live withdrawable balance and
 * sends it with the trader that was read when the sheet opened. The entry is either typed text or
 * a marker for the whole balance; the shown text, the amount, the error and the sum to be received
 * are derived from it on each render. On mainnet, a second button leaves this sheet for a separate
 * confirmation flow.
 */
import { KeyValueRow, TextButton } from '@nembra/design-system';
import { USDC_DECIMALS, WITHDRAWAL_CONSTANTS } from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { percentAmounts } from '~/components/UI/AmountEntry';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { selectPerpsNetwork } from '~/selectors/perpsController';
import { formatPerpsFiat, formatPerpsFunds } from '~/util/perps';
import { usePerpsLiveAccount } from '../hooks/usePerpsLiveAccount';
import { KeypadEntrySheet } from '../parts/KeypadEntrySheet';
import { PerpsHomeViewSelectorsIDs as ids } from '../testIds';
import { PerpsInfoButton } from '../tooltips/PerpsInfoButton';
import { readTrader } from '../trading/tradeSteps';
import { usePerpsTrading } from '../trading/usePerpsTrading';

/**
 * The fee is only used to show what will arrive; the amount passed to `withdraw` still includes
 * it.
 */
const { DefaultFeeAmount: FEE, DefaultMinAmount: LEAST } = WITHDRAWAL_CONSTANTS;

/** Means the whole balance at the time of the confirmation. */
const ALL = 'all';

/** Rounds down to whole cents. The whole balance is not rounded. */
const takeShare = (amount: BigNumber, percent: number) =>
  amount.times(percent).div(100).decimalPlaces(2, BigNumber.ROUND_DOWN);

/** Withdraws dollars from the exchange to the user's own address. */
export function WithdrawSheet({ onClose }: { onClose: () => void }) {
  const mask = useMask();
  const { withdraw, withdrawWithConfirmation } = usePerpsTrading();
  const isMainnet = useSelector(selectPerpsNetwork) === 'mainnet';
  const { account } = usePerpsLiveAccount({ throttleMs: 500 });
  // An amount entered for one account must not be withdrawn from another.
  const [trader] = useState(readTrader);
  // Holds the typed text or `ALL`. Typing replaces the marker, after which the amount no longer
  // follows the balance.
  const [entry, setEntry] = useState('');
  // A missing or negative balance counts as 0. Rounding down keeps the maximum from exceeding the
  // balance: with six decimals, 12.3456789 becomes 12.345678.
  const most = BigNumber.max(0, account?.withdrawableBalance ?? 0).decimalPlaces(USDC_DECIMALS, BigNumber.ROUND_DOWN);
  // Uses the latest balance, as the first one shown may be cached.
  const text = entry === ALL ? most.toFixed() : entry;
  // An empty field counts as 0, since BigNumber would read empty text as NaN.
  const amount = new BigNumber(text || 0);
  const available = mask(formatPerpsFunds(most));

  // The order decides which message wins: an amount that is above the balance and also below the
  // minimum is reported as too much. Zero gives no error, so an untouched field shows none.
  // Exactly the balance or exactly the minimum is accepted.
  function findError(): string | undefined {
    if (amount.isZero()) return undefined;
    if (amount.gt(most)) return strings('perps.withdrawal.too_much', { amount: available });
    // The fee would use up a smaller withdrawal.
    return amount.lt(LEAST) ? strings('perps.withdrawal.too_little', { amount: formatPerpsFiat(LEAST) }) : undefined;
  }

  // The shortcuts are disabled by passing undefined when there is nothing to withdraw. 25 percent
  // of 10.55 is 2.6375 and is entered as 2.63, while 100 percent stores the marker, so the amount
  // keeps following the balance. The sum to be received stops at 0 when the fee is larger than the
  // amount.
  return (
    <KeypadEntrySheet
      title={strings('perps.withdrawal.title')}
      text={text}
      prefix="$"
      decimals={USDC_DECIMALS}
      note={strings('perps.withdrawal.up_to', { amount: available })}
      error={findError()}
      quickAmounts={percentAmounts(
        most.gt(0) ? (percent) => setEntry(percent === 100 ? ALL : takeShare(most, percent).toFixed()) : undefined,
      )}
      confirmLabel={strings('perps.withdrawal.confirm')}
      onChange={setEntry}
      onConfirm={() => void withdraw(amount.toFixed(), { trader })}
      onClose={onClose}
      testID={ids.WITHDRAW_SHEET}
    >
      <KeyValueRow
        keyLabel={strings('perps.withdrawal.receive')}
        keyEndAccessory={<PerpsInfoButton contentKey="withdrawal_fees" />}
        value={formatPerpsFiat(BigNumber.max(0, amount.minus(FEE)).toNumber())}
      />
      {isMainnet && most.gt(0) ? (
        <TextButton
          onPress={() => {
            // Closes this sheet before the other flow starts. The entered amount is not carried
            // over, as the call takes no arguments.
            onClose();
            void withdrawWithConfirmation();
          }}
          twClassName="min-h-11 self-start"
          testID={ids.WITHDRAW_AS_BUTTON}
        >
          {strings('perps.withdrawal.receive_another')}
        </TextButton>
      ) : null}
    </KeypadEntrySheet>
  );
}
