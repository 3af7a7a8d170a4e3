import { undoVaultRounding } from '@nembra/asset-views';
import { Figure, Text, TextColor, useTailwind } from '@nembra/design-system';
import { formatChainIdToDec, fromTokenMinimalUnit, type Hex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { useQuery } from '@tanstack/react-query';
import { BigNumber } from 'bignumber.js';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { locale, strings } from '~/locales/i18n';
import {
  CallInfo,
  type ConfirmationView,
  HeroRowSkeleton,
  InfoRow,
  InfoSection,
  useNativeCurrency,
  useTransactionMetadataOrThrow,
} from '~/screens/Confirmations';
import { pooledStakingSelectors } from '~/selectors/earnController';
import { formatAmountMaxPrecision } from '~/util/amounts';
import { formatPercent } from '~/util/earn';
import { readExitedAssets, readVault } from '../staking/readVault';
import { type ReadStake, readStake } from './readStake';

const TITLES = {
  stake: 'stake.confirm.stake',
  unstake: 'stake.confirm.unstake',
  claim: 'stake.confirm.claim',
} as const;

function getTitle(transaction: TransactionMeta) {
  const stake = readStake(transaction);
  return stake && { title: strings(TITLES[stake.action]) };
}

/** Builds the view: the amount and its result on top, the details of the call below. */
function createView(action: ReadStake['action'], Summary: () => React.ReactNode): ConfirmationView {
  function Info() {
    const isIt = readStake(useTransactionMetadataOrThrow())?.action === action;
    return (
      <>
        {isIt ? <Summary /> : null}
        <CallInfo />
      </>
    );
  }
  return { Info, getTitle };
}

function StakeDepositInfo() {
  const transaction = useTransactionMetadataOrThrow();
  const averages = useSelector(
    pooledStakingSelectors.selectVaultApyAveragesForChain(formatChainIdToDec(transaction.chainId)),
  );
  const amountWei = BigInt(transaction.txParams.value ?? 0);
  const { toExactText } = useNativeCurrency(transaction.chainId);
  const yearly = averages && BigInt(new BigNumber(`${amountWei}`).times(averages.oneWeek).div(100).toFixed(0));
  return (
    <>
      <Amount wei={amountWei} chainId={transaction.chainId} />
      {yearly !== undefined && averages ? (
        <InfoSection>
          <InfoRow label={strings('stake.confirm.rate')}>{formatPercent(averages.oneWeek)}</InfoRow>
          <InfoRow label={strings('stake.earns_yearly')}>{toExactText(roundDown(yearly))}</InfoRow>
        </InfoSection>
      ) : null}
    </>
  );
}

export function StakingWithdrawalInfo() {
  const transaction = useTransactionMetadataOrThrow();
  const { chainId, id } = transaction;
  const stake = readStake(transaction);
  const shares = stake?.action === 'unstake' ? stake.shares : 0n;
  const { data: worth, isLoading } = useQuery({
    queryKey: ['earn', 'sharesWorth', id, `${shares}`],
    queryFn: () => readVault(chainId, { functionName: 'convertToAssets', args: [shares] }),
    staleTime: Number.POSITIVE_INFINITY,
  });
  return (
    <>
      <Amount wei={worth} isLoading={isLoading} chainId={chainId} />
      <UnstakingTimeSection />
    </>
  );
}

export function UnstakingTimeSection() {
  return (
    <InfoSection>
      <InfoRow label={strings('stake.withdrawal_time')}>{strings('stake.estimated_unstaking_time')}</InfoRow>
    </InfoSection>
  );
}

function StakingClaimInfo() {
  const transaction = useTransactionMetadataOrThrow();
  const { chainId, id, txParams } = transaction;
  const stake = readStake(transaction);
  const exits = stake?.action === 'claim' ? stake.exits : [];
  const { data: paid, isLoading } = useQuery({
    queryKey: ['earn', 'exitedAssets', id],
    queryFn: () => readExitedAssets(chainId, txParams.from, exits),
    staleTime: Number.POSITIVE_INFINITY,
  });
  return <Amount wei={paid} isLoading={isLoading} chainId={chainId} />;
}

function Amount({ wei, isLoading, chainId }: { wei: bigint | undefined; isLoading?: boolean; chainId: Hex }) {
  const tw = useTailwind();
  const { symbol, toFiatText } = useNativeCurrency(chainId);
  if (wei === undefined) return isLoading ? <HeroRowSkeleton /> : null;
  return (
    <View style={tw('gap-2 pb-6')}>
      <Figure
        amount={formatAmountMaxPrecision(locale, fromTokenMinimalUnit(roundDown(undoVaultRounding(wei)), 18))}
        unit={symbol}
        testID="staking-amount"
      />
      <Text color={TextColor.TextAlternative}>{toFiatText(wei)}</Text>
    </View>
  );
}

/** Rounds down to eight decimals. The rows below show the exact amount. */
const roundDown = (wei: bigint) => wei - (wei % 10n ** 10n);

export const stakeDepositView = createView('stake', StakeDepositInfo);
export const stakeWithdrawalView = createView('unstake', StakingWithdrawalInfo);
export const stakeClaimView = createView('claim', StakingClaimInfo);
