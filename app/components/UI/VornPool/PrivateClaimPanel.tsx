import {
  BannerAlert,
  BannerAlertSeverity,
  Button,
  ButtonSize,
  ButtonVariant,
  Figure,
  KeyValueRow,
  Text,
  TextButton,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { isFinalVornStatus, VornPrivateClaimStatus as Status } from '@nembra/vorn-protocol';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import {
  AmountField,
  EntryProblem,
  readVornEntry,
  StatusHeader,
  UNKNOWN_AMOUNT,
  useIsOver,
  useMaskHeld,
  writeAmount,
} from '~/components/UI/VornCommerce';
import {
  CollapsibleSection,
  describeVornError,
  useVornBalances,
  useVornPrivatePoints,
  type VornPageContext,
} from '~/components/UI/VornProgramme';
import { locale, strings, type TextKey } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { formatVornInputAmount, formatVornRawAmount } from '~/util/vorn';
import {
  formatPrivateVornAmount,
  formatPrivateYieldValue,
  privatePointsToVornRaw,
  vornInputToPointsRaw,
} from '~/util/vorn/earning';
import { writeNumberOf } from '~/util/vorn/write-amounts';
import { VornPoolSelectorsIDs as IDs } from './testIds';
import { useVornPrivateClaim } from './useVornDailyPool';

type ClaimButtonKind = 'quote' | 'confirm' | 'pay' | 'cancel' | 'refresh' | 'again';

const STATUS_KEYS = new Map<string, { words: TextKey; next: TextKey; tone: 'info' | 'success' | 'warning' }>(
  Object.entries({
    [Status.Quoted]: { words: 'private_points.status.quoted', next: 'private_points.next.quoted', tone: 'info' },
    [Status.Signed]: { words: 'private_points.status.signed', next: 'private_points.next.signed', tone: 'info' },
    [Status.Confirming]: { words: 'private_points.status.paid', next: 'private_points.next.paid', tone: 'info' },
    [Status.Queued]: { words: 'private_points.status.paid', next: 'private_points.next.paid', tone: 'info' },
    [Status.Completed]: { words: 'private_points.status.done', next: 'private_points.next.done', tone: 'success' },
    [Status.Expired]: { words: 'private_points.status.expired', next: 'private_points.next.ended', tone: 'warning' },
    [Status.Cancelled]: {
      words: 'private_points.status.cancelled',
      next: 'private_points.next.ended',
      tone: 'warning',
    },
  } as const),
);

/** Converts points that the programme manages to VORN. */
export function PrivateClaimPanel(props: VornPageContext) {
  const tw = useTailwind();
  const maskHeld = useMaskHeld();
  const { navigate } = useNavigation<{ navigate(name: string, params?: object): void }>();
  const { config, isConnected } = props;
  const { data: account, isError, refetch } = useVornPrivatePoints(props);
  const claiming = useVornPrivateClaim(props);
  const { claims, claim, isBusy, isLoaded, isFeeSent, isFeeRefused, error } = claiming;
  const [text, setText] = useState('');
  const { vornPriceUsdt, vornDecimals } = config;
  const available = account?.availableUWad;
  const availableVorn = privatePointsToVornRaw(available, vornPriceUsdt);
  const mostVorn = BigInt(availableVorn ?? 0);
  const { raw, problem } = readVornEntry(text, vornDecimals, { most: mostVorn });
  // Converting VORN back to points rounds up, so use the exact balance for the maximum.
  const wanted = raw === mostVorn ? available : vornInputToPointsRaw(text, vornPriceUsdt);
  const isOver = useIsOver(claim && Date.parse(claim.expiresAt));
  const hasEnded = claim !== undefined && isFinalVornStatus(claim.status);
  const isOverdue = isOver && !hasEnded && !isFeeSent;
  const isOnItsWay = isFeeSent && claim?.status === Status.Signed;
  const stage = claim && STATUS_KEYS.get(isOverdue ? Status.Expired : isOnItsWay ? Status.Confirming : claim.status);
  // The fee is paid, but the claim will deliver no VORN.
  const isFeeLost = isFeeRefused || (hasEnded && isFeeSent && claim.status !== Status.Completed);

  const renderButton = (kind: ClaimButtonKind, run: () => unknown, isDisabled = false) => (
    <Button
      key={kind}
      size={ButtonSize.Lg}
      isFullWidth
      variant={kind === 'cancel' || kind === 'refresh' ? ButtonVariant.Secondary : ButtonVariant.Primary}
      isLoading={isBusy}
      isDisabled={isBusy || isDisabled || !isConnected}
      onPress={() => Promise.resolve(run()).catch(() => undefined)}
      testID={`private-points-claim-${kind}`}
    >
      {strings(`private_points.claim.${kind}`)}
    </Button>
  );
  // The claim has changed the points and the wallet's balances.
  const { refetch: refetchBalances } = useVornBalances(config, props.wallet, { enabled: isConnected });
  const status = claim?.status;
  useEffect(() => {
    if (!status || !isConnected) return;
    refetch();
    refetchBalances();
  }, [status, isConnected, refetch, refetchBalances]);
  const startAgain = async () => {
    setText('');
    // Cancelling the claim releases the points reserved for it.
    await (claim?.status === Status.Signed ? claims.cancel() : claims.forget());
    await refetch();
  };
  return (
    <CollapsibleSection
      label={strings('private_points.title')}
      value={account && maskHeld(writeNumberOf(formatPrivateVornAmount(available, vornPriceUsdt, 2)))}
      testID={IDs.CLAIM_SECTION}
    >
      <View style={tw('gap-4')}>
        <View>
          <Figure
            amount={availableVorn ? maskHeld(writeAmount(availableVorn, vornDecimals)) : UNKNOWN_AMOUNT}
            unit="VORN"
          />
          <Text color={TextColor.TextAlternative}>
            {strings('private_points.worth', {
              amount: maskHeld(writeNumberOf(formatPrivateYieldValue(available, 4))),
            })}
          </Text>
        </View>
        {isError ? (
          <BannerAlert
            severity={BannerAlertSeverity.Warning}
            description={strings(account ? 'ecosystem.old' : 'vorn.load_failed')}
            actionButtonLabel={strings('vorn.try_again')}
            actionButtonOnPress={() => refetch()}
          />
        ) : null}
        {error ? (
          <BannerAlert
            severity={BannerAlertSeverity.Warning}
            description={describeVornError(error)}
            testID={IDs.CLAIM_MESSAGE}
          />
        ) : null}
        {claim && stage ? (
          <>
            <StatusHeader
              title={strings('private_points.claimed', {
                amount: writeAmount(claim.pricing.vornAmount, vornDecimals),
              })}
              status={claim.status}
              words={strings(stage.words)}
              tone={stage.tone}
              isPart
            />
            <Text>
              {strings(
                isFeeLost ? 'private_points.next.fee_lost' : isOverdue ? 'private_points.next.overdue' : stage.next,
              )}
            </Text>
            <View>
              <KeyValueRow
                keyLabel={strings('ecosystem.receive')}
                value={`${writeAmount(claim.pricing.vornAmount, vornDecimals)} VORN`}
              />
              <KeyValueRow
                keyLabel={strings('private_points.fee')}
                value={`${formatTokenQuantity(formatVornRawAmount(claim.pricing.feeWei, 18, 8), locale, 8)} ETH`}
              />
            </View>
            {hasEnded || isFeeLost || isOverdue
              ? renderButton('again', startAgain)
              : isFeeSent
                ? renderButton('refresh', claims.load)
                : [
                    renderButton(claim.status === Status.Quoted ? 'confirm' : 'pay', claims.confirm),
                    renderButton('cancel', claims.cancel),
                  ]}
          </>
        ) : account?.claimsEnabled === false ? (
          <Text color={TextColor.TextAlternative}>{strings('private_points.paused')}</Text>
        ) : (
          <>
            <AmountField
              label={strings('private_points.amount')}
              text={text}
              onChange={setText}
              symbol="VORN"
              secondary={wanted && raw ? writeNumberOf(formatPrivateYieldValue(wanted, 4)) : undefined}
              isDisabled={isBusy}
              testID={IDs.CLAIM_AMOUNT}
            />
            {problem ? <EntryProblem problem={problem} symbol="VORN" decimals={vornDecimals} /> : null}
            <Button
              size={ButtonSize.Lg}
              variant={ButtonVariant.Tertiary}
              isFullWidth
              isDisabled={isBusy || mostVorn === 0n}
              onPress={() => setText(formatVornInputAmount(mostVorn, vornDecimals))}
            >
              {strings('ecosystem.all')}
            </Button>
            {renderButton(
              'quote',
              () => wanted && claims.quote(wanted),
              !isLoaded || !wanted || raw === undefined || Boolean(problem),
            )}
          </>
        )}
        <TextButton
          onPress={() => navigate(RouteNames.VORN_EARNINGS_DETAIL, { category: 'points' })}
          testID={IDs.CLAIM_RECORDS}
        >
          {strings('vorn_staking.records')}
        </TextButton>
      </View>
    </CollapsibleSection>
  );
}
