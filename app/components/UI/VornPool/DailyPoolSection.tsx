import {
  BannerAlert,
  BannerAlertSeverity,
  Button,
  ButtonSize,
  ButtonVariant,
  Figure,
  HelpText,
  KeyValueRow,
  Text,
  TextButton,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import {
  AmountField,
  EntryProblem,
  readVornEntry,
  UNKNOWN_AMOUNT,
  useIsOver,
  useMaskHeld,
  writeAmount,
} from '~/components/UI/VornCommerce';
import { CollapsibleSection, useVornFiat, type VornPageContext } from '~/components/UI/VornProgramme';
import { canTakeVornOut } from '~/core/VornEarning';
import { locale, strings } from '~/locales/i18n';
import { formatVornInputAmount, formatVornRawAmount } from '~/util/vorn';
import { VORN_DAILY_POOL_QUOTE_LIFE_MS } from '~/util/vorn/earning';
import { describePoolError } from './describePoolError';
import { PoolRecords } from './PoolRecords';
import { VornPoolSelectorsIDs as IDs } from './testIds';
import type { VornDailyPoolInUse } from './useVornDailyPool';

type DailyPoolSectionProps = VornPageContext & { dailyPool: VornDailyPoolInUse };

/** Decimals of dollar amounts in the pool. The user types fewer. */
const WAD_DECIMALS = 18;
const TYPING_PAUSE_MS = 400;
const NATIVE_DIGITS = 8;

/** The programme's daily rewards: booked in dollars, redeemed for VORN, and withdrawn to the wallet. */
export function DailyPoolSection({ config, isConnected, dailyPool }: DailyPoolSectionProps) {
  const tw = useTailwind();
  const toFiat = useVornFiat();
  const maskHeld = useMaskHeld();
  const { pool, metadata, snapshot, loadError, isLoading, submittedHash, completed, action, error } = dailyPool;
  const [text, setText] = useState('');
  const { quote, isQuoting, quoteError } = dailyPool;
  const { raw, problem } = readVornEntry(text, WAD_DECIMALS, { most: snapshot?.balanceUWad });
  const asked = problem || !isConnected ? undefined : raw;
  useEffect(() => {
    const timer = setTimeout(() => pool.quote(asked), asked ? TYPING_PAUSE_MS : 0);
    return () => clearTimeout(timer);
  }, [pool, asked]);
  const redeemed = completed?.action === 'redeem';
  useEffect(() => {
    if (redeemed) setText('');
  }, [redeemed]);

  const current = quote && raw === quote.amountUWad ? quote : undefined;
  const isExpired = useIsOver(current && current.snapshot.fetchedAt + VORN_DAILY_POOL_QUOTE_LIFE_MS, Date.now);
  if (metadata === null) return null;
  const balance = snapshot && formatVornRawAmount(snapshot.balanceUWad, WAD_DECIMALS, 2);
  const inVorn =
    snapshot && snapshot.priceUWad > 0n ? (snapshot.balanceUWad * 10n ** 18n) / snapshot.priceUWad : undefined;
  const withdrawable = snapshot?.withdrawableVORN ?? 0n;
  const hasEarned = snapshot !== undefined && snapshot.balanceUWad > 0n;
  // The programme may keep everything back for a while. No amount is then small enough.
  const isPaused = hasEarned && snapshot.sourceAvailableUWad === 0n && !snapshot.needsAdvance;
  const isBusy = action !== undefined || submittedHash !== undefined;
  const shownError = error ?? quoteError;
  return (
    <CollapsibleSection
      label={strings('vorn_pool.title')}
      value={inVorn === undefined ? undefined : `${maskHeld(writeAmount(inVorn, config.vornDecimals))} VORN`}
      testID={IDs.SECTION}
    >
      <View style={tw('gap-4')}>
        <View>
          <Figure
            amount={balance === undefined ? UNKNOWN_AMOUNT : maskHeld(formatTokenQuantity(balance, locale, 2))}
            unit="USDT"
            testID={IDs.BALANCE}
          />
          <Text color={TextColor.TextAlternative}>{strings('vorn_pool.booked')}</Text>
        </View>
        {loadError ? (
          <BannerAlert
            severity={BannerAlertSeverity.Warning}
            description={describePoolError(loadError)}
            actionButtonLabel={strings('vorn.try_again')}
            actionButtonOnPress={pool.load}
            actionButtonProps={{ isLoading }}
          />
        ) : null}
        {withdrawable > 0n ? (
          <>
            <Text>
              {strings('vorn_pool.redeemed', { amount: maskHeld(writeAmount(withdrawable, config.vornDecimals)) })}
            </Text>
            <Button
              size={ButtonSize.Lg}
              isFullWidth
              isLoading={action === 'withdraw'}
              isDisabled={!isConnected || isBusy}
              onPress={pool.withdrawToWallet}
              testID={IDs.WITHDRAW}
            >
              {strings('vorn_pool.withdraw')}
            </Button>
          </>
        ) : null}
        {isPaused ? <HelpText>{strings('vorn.error.paused')}</HelpText> : null}
        {hasEarned && !isPaused ? (
          <>
            <AmountField
              label={strings('vorn_pool.amount')}
              text={text}
              onChange={setText}
              symbol="USDT"
              secondary={toFiat(text)}
              balance={strings('ecosystem.balance', {
                amount: `${formatTokenQuantity(balance ?? '0', locale, 2)} USDT`,
              })}
              isDisabled={isBusy}
              testID={IDs.AMOUNT}
            />
            <TextButton
              isDisabled={isBusy}
              onPress={() => setText(formatVornInputAmount(snapshot.sourceAvailableUWad, WAD_DECIMALS))}
            >
              {strings('ecosystem.all')}
            </TextButton>
            {problem ? <EntryProblem problem={problem} symbol="USDT" decimals={WAD_DECIMALS} /> : null}
            {current ? (
              <View>
                <KeyValueRow
                  keyLabel={strings('ecosystem.receive')}
                  value={`${writeAmount(current.vornOut, config.vornDecimals)} VORN`}
                  testID={IDs.RECEIVED}
                />
                <KeyValueRow
                  keyLabel={strings('vorn_pool.fee')}
                  value={`${formatTokenQuantity(formatVornRawAmount(current.snapshot.quotedFeeWei ?? 0n, 18, NATIVE_DIGITS), locale, NATIVE_DIGITS)} ETH`}
                  testID={IDs.FEE}
                />
              </View>
            ) : null}
          </>
        ) : null}
        {submittedHash && !action ? (
          <BannerAlert severity={BannerAlertSeverity.Neutral} description={strings('vorn_pool.pending')} />
        ) : null}
        {completed ? (
          <BannerAlert
            severity={BannerAlertSeverity.Success}
            description={strings(`vorn_pool.done_${completed.action}`, {
              amount: writeAmount(completed.vornRaw ?? 0n, config.vornDecimals),
            })}
            testID={IDs.MESSAGE}
          />
        ) : null}
        {shownError ? (
          <BannerAlert
            severity={BannerAlertSeverity.Warning}
            description={describePoolError(shownError)}
            testID={IDs.MESSAGE}
          />
        ) : null}
        {snapshot?.needsAdvance ? (
          <>
            <Text color={TextColor.TextAlternative}>{strings('vorn_pool.advance_why')}</Text>
            <Button
              size={ButtonSize.Lg}
              variant={ButtonVariant.Secondary}
              isFullWidth
              isLoading={action === 'advance'}
              isDisabled={!isConnected || isBusy}
              onPress={pool.advanceCursor}
              testID={IDs.ADVANCE}
            >
              {strings('vorn_pool.advance')}
            </Button>
          </>
        ) : null}
        {hasEarned && !isPaused ? (
          <Button
            size={ButtonSize.Lg}
            variant={withdrawable > 0n ? ButtonVariant.Secondary : ButtonVariant.Primary}
            isFullWidth
            isLoading={action === 'redeem' || isQuoting}
            isDisabled={!isConnected || isBusy || asked === undefined || (!current && !quoteError)}
            onPress={() => (current && !isExpired ? pool.redeem() : pool.quote(asked))}
            testID={IDs.REDEEM}
          >
            {current && !isExpired
              ? strings('vorn_pool.redeem_amount', { amount: writeAmount(current.vornOut, config.vornDecimals) })
              : strings(current ? 'vorn_pool.new_price' : 'vorn_pool.redeem')}
          </Button>
        ) : null}
        {metadata && !canTakeVornOut(metadata) ? (
          <Text color={TextColor.TextAlternative}>{strings('vorn_pool.at_once')}</Text>
        ) : null}
        <PoolRecords dailyPool={dailyPool} config={config} />
      </View>
    </CollapsibleSection>
  );
}
