/*
 * Shows what the wallet has staked and earned, and offers the actions on it. The figures and
 * actions come from one staking object, which the section hands on to its parts; the parts call
 * its methods directly and keep no copy of its state. The section decides once whether staking is
 * paused and passes that on, so that the parts agree. While an action or a pending transaction
 * exists, the parts disable claiming, compounding, exiting and the automatic switch, so that a
 * second transaction is not started from here.
 */
import { correctedNow } from '@nembra/controller-host';
import {
  BannerAlert,
  BannerAlertSeverity,
  Button,
  ButtonRow,
  ButtonSize,
  ButtonVariant,
  Figure,
  FontWeight,
  KeyValueRow,
  ProgressRuler,
  SectionDivider,
  Switch,
  Tag,
  TagSeverity,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { getIntlDateTimeFormatter } from '@nembra/primitives';
import type { VornStakingRecord } from '@nembra/vorn-protocol';
import { useState } from 'react';
import { View } from 'react-native';
import { getVornWorth, UNKNOWN_AMOUNT, useMaskHeld, writeAmount } from '~/components/UI/VornCommerce';
import {
  CollapsibleSection,
  describeVornError,
  useVornFiat,
  type VornPageContext,
} from '~/components/UI/VornProgramme';
import { locale, strings } from '~/locales/i18n';
import { getDecimalMark } from '~/util/amounts';
import { StakeForm } from './StakeForm';
import { getCompoundTimes, getProgramStatusLabel, getRecordFigures, getStakingNotice } from './stakingWords';
import { VornStakingSelectorsIDs as IDs } from './testIds';
import type { VornStakingInUse } from './useVornStaking';

type StakingSectionProps = VornPageContext & { staking: VornStakingInUse };

/** The wallet's staked VORN, its rewards, and the staking actions. */
export function StakingSection(props: StakingSectionProps) {
  const tw = useTailwind();
  const toFiat = useVornFiat();
  const maskHeld = useMaskHeld();
  // The form that is open, or undefined for the two buttons. The direction is also the form's key,
  // so a form never takes over the text typed for the other direction.
  const [direction, setDirection] = useState<'stake' | 'withdraw'>();
  const { config, staking, isConnected } = props;
  const { held, pool, summary, bookError, networkError, isLoading } = staking;
  const staked = held?.stakedRaw;
  // Amounts that belong to the wallet pass through the mask; the yearly rate is written without
  // it.
  const write = (raw: bigint | string) => maskHeld(writeAmount(raw, config.vornDecimals));
  // Compared with undefined because a stake of 0n is a known amount and still gets a worth. An
  // unknown stake, or a worth that cannot be given, leads to the text for an unknown worth.
  const worth = staked === undefined ? undefined : toFiat(getVornWorth(staked, config));
  // Only an explicit true closes staking. It takes away the stake button and adds a text, while
  // withdrawing and the rewards stay available.
  const isClosed = config.legacyStakingDisabled === true;
  // The held value wins, even when it is false: with held.isPaused false and a pool status of
  // PAUSED, staking counts as not paused. The pool's status decides only while the held value is
  // missing.
  const isPaused = held?.isPaused ?? pool?.status === 'PAUSED';
  // In basis points, so it is written with two decimals: 525 becomes 5.25 percent.
  const rate = summary?.annualizedRate;
  // This return has to stay below the hooks, since React needs the same hooks in the same order at
  // each render.
  if (!config.stakingAddress) return null;
  // The stake button waits for the held figures because the form takes its first text from them
  // once. A pause disables that button but not the one for withdrawing, which needs only a
  // connection and a stake above zero. If both errors are present, the network error is the one
  // described; trying again loads the data in either case.
  return (
    <CollapsibleSection
      label={strings('vorn_staking.title')}
      value={staked === undefined ? undefined : `${write(staked)} VORN`}
      testID={IDs.SECTION}
    >
      <View style={tw('gap-4')}>
        <View style={tw('flex-row')}>
          <Tag severity={!isPaused && pool?.status === 'ACTIVE' ? TagSeverity.Success : TagSeverity.Neutral}>
            {getProgramStatusLabel(pool?.status, isPaused)}
          </Tag>
        </View>
        <View>
          <Figure
            amount={staked === undefined ? UNKNOWN_AMOUNT : write(staked)}
            unit="VORN"
            hasQuietDecimals
            decimalMark={getDecimalMark(locale)}
            testID={IDs.STAKED}
          />
          <Text color={TextColor.TextAlternative}>
            {worth ? strings('vorn_staking.worth', { worth: maskHeld(worth) }) : strings('vorn_staking.worth_unknown')}
          </Text>
        </View>
        <KeyValueRow
          keyLabel={strings('vorn_staking.rate')}
          value={
            rate ? (
              <View style={tw('shrink flex-row flex-wrap items-center justify-end gap-x-2')}>
                <Text fontWeight={FontWeight.Medium}>
                  {strings('vorn_staking.a_year', { percent: writeAmount(rate.basisPoints, 2) })}
                </Text>
                <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                  {strings('vorn_staking.not_guaranteed')}
                </Text>
              </View>
            ) : (
              strings('ecosystem.data_unavailable')
            )
          }
        />
        {networkError || bookError ? (
          <BannerAlert
            severity={BannerAlertSeverity.Warning}
            description={networkError ? describeVornError(networkError) : strings('vorn_staking.books_old')}
            actionButtonLabel={strings('vorn.try_again')}
            actionButtonOnPress={staking.load}
            actionButtonProps={{ isLoading }}
          />
        ) : null}
        <Notice staking={staking} />
        {direction ? (
          <StakeForm
            key={direction}
            config={config}
            staking={staking}
            isConnected={isConnected}
            direction={direction}
            onClose={() => setDirection(undefined)}
          />
        ) : (
          <ButtonRow>
            <Button
              size={ButtonSize.Lg}
              variant={ButtonVariant.Secondary}
              isFullWidth
              isDisabled={!isConnected || !staked}
              onPress={() => setDirection('withdraw')}
              testID={IDs.WITHDRAW_BUTTON}
            >
              {strings('vorn_staking.withdraw')}
            </Button>
            {isClosed ? null : (
              <Button
                size={ButtonSize.Lg}
                isFullWidth
                isDisabled={!isConnected || !held || isPaused}
                onPress={() => setDirection('stake')}
                testID={IDs.STAKE_BUTTON}
              >
                {strings('vorn_staking.stake')}
              </Button>
            )}
          </ButtonRow>
        )}
        {isClosed ? <Text color={TextColor.TextAlternative}>{strings('vorn_staking.closed')}</Text> : null}
        <Reward {...props} isPaused={isPaused} />
        <AutoCompound {...props} isPaused={isPaused} />
        <Records {...props} />
      </View>
    </CollapsibleSection>
  );
}

function Notice({ staking }: { staking: VornStakingInUse }) {
  // The wording is chosen from the whole staking state. Without a notice nothing is rendered, even
  // if there is an automation error.
  const notice = getStakingNotice(staking);
  if (!notice) return null;
  const { automationError, pendingTransaction } = staking;
  // The error outranks the pending transaction, and a notice with neither of them counts as a
  // success.
  const severity = automationError
    ? BannerAlertSeverity.Warning
    : pendingTransaction
      ? BannerAlertSeverity.Neutral
      : BannerAlertSeverity.Success;
  // The leading space separates the reason from the notice, to which it is appended.
  const reason = automationError ? ` ${describeVornError(automationError)}` : '';
  return <BannerAlert severity={severity} description={notice + reason} testID={IDs.NOTICE} />;
}

/**
 * The pause is passed in rather than worked out again, so that a part cannot disagree with the
 * section.
 */
type PartProps = StakingSectionProps & { isPaused: boolean };

function Reward({ config, isConnected, staking, isPaused }: PartProps) {
  const tw = useTailwind();
  const toFiat = useVornFiat();
  const maskHeld = useMaskHeld();
  const { held, summary, action, pendingTransaction } = staking;
  // A held reward of 0n is an answer and is kept; the summary's amount fills in only while the
  // held one is missing. With 0n held and "7" in the summary, the reward is therefore 0n. The
  // summary's amount goes through BigInt so that both sources give the same type.
  const reward = held?.rewardRaw ?? (summary && BigInt(summary.claimableRaw));
  // Hides the part both for an unknown reward and for 0n.
  if (!reward) return null;
  const worth = toFiat(getVornWorth(reward, config));
  // A pause is left out here because it must not stop a claim. Compounding adds the pause to its
  // own condition and also needs an existing stake.
  const isDisabled = !isConnected || Boolean(action) || Boolean(pendingTransaction);
  return (
    <View style={tw('gap-2')}>
      <TwoLines
        title={strings('ecosystem.pending_reward')}
        value={`${maskHeld(`+${writeAmount(reward, config.vornDecimals)}`)} VORN`}
        detail={worth && maskHeld(worth)}
        isGain
        testID={IDs.REWARD}
      />
      <View style={tw('flex-row gap-8')}>
        <TextButton startIconName="Received" isDisabled={isDisabled} onPress={staking.claimReward} testID={IDs.CLAIM}>
          {strings('vorn_staking.claim')}
        </TextButton>
        {held?.stakedRaw ? (
          <TextButton
            startIconName="Refresh"
            isDisabled={isDisabled || isPaused}
            onPress={staking.compound}
            testID={IDs.COMPOUND}
          >
            {strings('vorn_staking.compound')}
          </TextButton>
        ) : null}
      </View>
    </View>
  );
}

function AutoCompound({ isConnected, staking, isPaused }: PartProps) {
  const tw = useTailwind();
  const { held, pool, action, pendingTransaction } = staking;
  // Needs a stake above zero. Only an explicit false from the pool hides the part; a pool that has
  // not loaded or does not say leaves it visible.
  if (!held?.stakedRaw || pool?.autoCompounding === false) return null;
  const { isAutomatic } = held;
  // Without times, the ruler and its two dates are left out and the switch remains.
  const times = getCompoundTimes(held);
  // Changes only the explanation below the title, not the switch. An unknown service status counts
  // as running, so the text about resting appears for these two values alone.
  const isKept = pool?.autoCompoundServiceStatus !== 'STOPPED' && pool?.autoCompoundServiceStatus !== 'DISABLED';
  // During a pause the switch can be turned off but not on. The ruler shows the elapsed share of
  // the time between two compoundings: 6 hours into a span of 24 gives 0.25.
  return (
    <View style={tw('gap-3')}>
      <View style={tw('flex-row items-center justify-between gap-4')}>
        <View style={tw('flex-1')}>
          <Text fontWeight={FontWeight.Medium}>{strings('vorn_staking.auto_compound')}</Text>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings(isKept ? 'vorn_staking.auto_compound_does' : 'vorn_staking.auto_compound_rests')}
          </Text>
        </View>
        <Switch
          isOn={isAutomatic}
          isDisabled={!isConnected || Boolean(action) || Boolean(pendingTransaction) || (isPaused && !isAutomatic)}
          onValueChange={staking.setAutoCompound}
          accessibilityLabel={strings('vorn_staking.auto_compound')}
          testID={IDs.AUTO_COMPOUND}
        />
      </View>
      {times ? (
        <View style={tw('gap-1')}>
          <ProgressRuler
            progress={(correctedNow() - times.lastMs) / (times.nextMs - times.lastMs)}
            fields={7}
            ticksPerField={8}
            accessibilityLabel={strings('vorn_staking.until_next')}
          />
          <View style={tw('flex-row justify-between')}>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {strings('vorn_staking.last', { date: formatDay(times.lastMs) })}
            </Text>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {strings('vorn_staking.next', { date: formatDay(times.nextMs) })}
            </Text>
          </View>
        </View>
      ) : null}
    </View>
  );
}

function Records({ config, isConnected, staking }: StakingSectionProps) {
  const tw = useTailwind();
  const maskHeld = useMaskHeld();
  // The lists may be missing, so they default to empty and the counts below work without further
  // checks.
  const { activeRecords = [], exitedRecords = [], held, summary, action, pendingTransaction } = staking;
  // The held figures are totals for the wallet. With exactly one active record they can be
  // attributed to that record; with two or more there is no telling how they divide, so no live
  // figures are passed on.
  const live =
    activeRecords.length === 1
      ? { stakedRaw: held?.stakedRaw, rewardRaw: held?.rewardRaw ?? summary?.claimableRaw }
      : undefined;
  // Adds the unit, unlike the function of the same name in the section above, whose callers add it
  // themselves.
  const write = (raw: bigint | string) => `${maskHeld(writeAmount(raw, config.vornDecimals))} VORN`;
  // Active records come first, then the exited ones, each group in the order in which it arrived.
  const records = [...activeRecords, ...exitedRecords];
  // With a stake but no records the part still appears, because its heading row holds the button
  // for exiting. That button is not tied to the pause.
  if (records.length === 0 && !held?.stakedRaw) return null;
  return (
    <View style={tw('gap-4 pt-2')}>
      <SectionDivider />
      <View style={tw('flex-row items-center justify-between')}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('vorn_staking.records')}
        </Text>
        {held?.stakedRaw ? (
          <TextButton
            isDisabled={!isConnected || Boolean(action) || Boolean(pendingTransaction)}
            onPress={staking.exit}
            textProps={{ variant: TextVariant.BodySm }}
            testID={IDs.EXIT}
          >
            {strings('vorn_staking.exit')}
          </TextButton>
        ) : null}
      </View>
      {records.map((record) => {
        // Both labels are text keys and are translated below. The live figures are offered for
        // exited records too, so the choice between them and the record's own is made in this
        // call.
        const { label, rewardLabel, amountRaw, rewardRaw } = getRecordFigures(record, live);
        // The record's ID is the React key and ends the test ID, so it has to be unique across
        // active and exited records together.
        return (
          <TwoLines
            key={record.recordId}
            title={strings(label)}
            value={write(amountRaw)}
            description={`${strings(rewardLabel)}: ${write(rewardRaw)}`}
            detail={formatRecordDate(record)}
            testID={IDs.RECORD + record.recordId}
          />
        );
      })}
    </View>
  );
}

type TwoLinesProps = {
  title: string;
  value: string;
  description?: string;
  detail?: string;
  /**
   * Colours the value only; a plus sign has to be part of the value itself.
   */
  isGain?: boolean;
  testID?: string;
};

/**
 * The empty defaults keep both texts of the second row in place. A detail without a description,
 * as for the reward, therefore still stands at the right edge instead of moving to the left.
 */
function TwoLines({ title, value, description = '', detail = '', isGain, testID }: TwoLinesProps) {
  const tw = useTailwind();
  return (
    <View testID={testID}>
      <View style={tw('flex-row flex-wrap justify-between gap-x-4')}>
        <Text fontWeight={FontWeight.Medium}>{title}</Text>
        <Text fontWeight={FontWeight.Medium} color={isGain ? TextColor.SuccessDefault : undefined}>
          {value}
        </Text>
      </View>
      <View style={tw('flex-row flex-wrap justify-between gap-x-4')}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {description}
        </Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {detail}
        </Text>
      </View>
    </View>
  );
}

/**
 * A record with a closing date shows that day, any other the day it was opened. The dates are
 * texts, which Date.parse turns into the milliseconds that formatDay expects.
 */
const formatRecordDate = ({ openedAt, closedAt }: VornStakingRecord) => formatDay(Date.parse(closedAt ?? openedAt));
/**
 * Takes milliseconds and writes the month and day without a year, in the app's language. The
 * functions above use this constant only when they run, after the module has loaded, so its place
 * at the end does no harm.
 */
const formatDay = (time: number) => getIntlDateTimeFormatter(locale, { month: 'short', day: 'numeric' }).format(time);
