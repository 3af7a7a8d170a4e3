/*
 * Turns a typed amount into a call to stake or withdraw. The text is the form's own state; the raw
 * amount, the problem and the approval are derived from it at each render, together with the
 * balances in the staking object. That object also carries out the action and reports its stage,
 * its error and any pending transaction. The form closes itself when the action reports success
 * and otherwise stays open with the amount as typed.
 */
import {
  BannerAlert,
  BannerAlertSeverity,
  Button,
  ButtonSize,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { useState } from 'react';
import { View } from 'react-native';
import { AmountField, EntryProblem, readVornEntry, writeAmount } from '~/components/UI/VornCommerce';
import { describeVornError } from '~/components/UI/VornProgramme';
import { strings } from '~/locales/i18n';
import { formatVornInputAmount } from '~/util/vorn';
import { VornStakingSelectorsIDs as IDs } from './testIds';
import type { VornStakingInUse } from './useVornStaking';

type StakeFormProps = {
  config: VornPublicConfig;
  staking: VornStakingInUse;
  isConnected: boolean;
  direction: 'stake' | 'withdraw';
  onClose(): void;
};

/** Asks for the amount of VORN to stake or withdraw. */
export function StakeForm({ config, staking, isConnected, direction, onClose }: StakeFormProps) {
  const tw = useTailwind();
  const { held, pool, action, stage, pendingTransaction, actionError } = staking;
  const { vornDecimals } = config;
  const isStaking = direction === 'stake';
  // The upper limit of the entry: the balance when staking, the staked amount when withdrawing. It
  // is undefined while those figures are not there, and then neither the balance nor the button
  // for the whole amount is shown.
  const most = isStaking ? held?.balanceRaw : held?.stakedRaw;
  // Start with the approved amount: it is the one that the user intended to stake.
  const approved = isStaking && held && held.allowanceRaw <= held.balanceRaw ? held.allowanceRaw : 0n;
  // The initial value counts at the first render only, so the held figures must be there before
  // the form opens to stake. With a balance of 50 and an allowance of 20 the field starts with 20;
  // with an allowance of 80 it starts empty.
  const [text, setText] = useState(approved > 0n ? formatVornInputAmount(approved, vornDecimals) : '');
  const { raw, problem } = readVornEntry(text, vornDecimals, { most });
  // True for this form's own action only. Another action, such as a claim, disables the submit
  // button without making it look as if it were loading.
  const isBusy = action === direction;
  // An allowance of 20 covers an entry of 20 or 15, but not 21.
  const isApproved = isStaking && raw !== undefined && held !== undefined && held.allowanceRaw >= raw;
  const submit = async () => {
    if (raw === undefined) return;
    // A falsy result keeps the form and its text, so the user can try again without typing the
    // amount anew.
    const hasWorked = await (isStaking ? staking.stake(raw) : staking.withdraw(raw));
    if (hasWorked) onClose();
  };
  // At most one status text shows: the stage while a stake is running, otherwise the pending
  // transaction, and the approval last. Pending comes before approved because an allowance can
  // still be there while a sent stake is on its way.
  return (
    <View style={tw('gap-4')}>
      <AmountField
        label={strings(isStaking ? 'vorn_staking.amount' : 'vorn_staking.amount_out')}
        text={text}
        onChange={setText}
        symbol="VORN"
        balance={
          most === undefined
            ? undefined
            : strings(isStaking ? 'ecosystem.balance' : 'vorn_staking.staked', {
                amount: `${writeAmount(most, vornDecimals)} VORN`,
              })
        }
        isDisabled={isBusy}
        testID={IDs.AMOUNT}
      />
      {most ? (
        <TextButton isDisabled={isBusy} onPress={() => setText(formatVornInputAmount(most, vornDecimals))}>
          {strings('ecosystem.all')}
        </TextButton>
      ) : null}
      {problem ? <EntryProblem problem={problem} symbol="VORN" decimals={vornDecimals} /> : null}
      {isStaking && pool ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {pool.riskDisclosure}
        </Text>
      ) : null}
      {isStaking && actionError ? (
        <BannerAlert
          severity={BannerAlertSeverity.Warning}
          description={describeVornError(actionError)}
          testID={IDs.MESSAGE}
        />
      ) : null}
      {isStaking && isBusy && stage ? <Text>{strings(`vorn_staking.stage_${stage}`)}</Text> : null}
      {isBusy ? null : pendingTransaction ? (
        <Text>{strings('vorn_trade.pending')}</Text>
      ) : isApproved ? (
        <Text>{strings('vorn_staking.approved')}</Text>
      ) : null}
      <Button
        size={ButtonSize.Lg}
        isFullWidth
        isLoading={isBusy}
        isDisabled={
          !isConnected || raw === undefined || Boolean(problem) || Boolean(action) || Boolean(pendingTransaction)
        }
        onPress={submit}
        testID={IDs.SUBMIT}
      >
        {strings(isStaking ? 'vorn_staking.stake' : 'vorn_staking.withdraw')}
      </Button>
      <Button size={ButtonSize.Lg} variant="tertiary" isFullWidth isDisabled={isBusy} onPress={onClose}>
        {strings('ecosystem.close')}
      </Button>
    </View>
  );
}
