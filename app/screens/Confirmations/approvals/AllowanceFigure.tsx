import {
  Figure,
  Icon,
  IconColor,
  ProgressRuler,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AssetType } from '~/constants/tokens';
import { locale, strings } from '~/locales/i18n';
import { formatAmountMaxPrecision, getPercentOf } from '~/util/amounts';
import { isDappOrigin } from '~/util/origins';
import { calcTokenAmount } from '~/util/transactions';
import { useFiatFormatter } from '../amounts/useFiatFormatter';
import { HeroRowSkeleton } from '../hero/HeroRow';
import { TrustSignalDisplayState } from '../names/trustSignals';
import { useDisplayName } from '../names/useDisplayName';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { ConfirmationRowComponentIDs } from '../testIds';
import { useERC20TokenBalance } from '../tokens/useERC20TokenBalance';
import type { ApproveData } from './useApproveTransactionData';

/** A longer figure wraps: on one line it would lose digits, or its unit. */
const LONGEST_FIGURE = 16;

type Props = {
  label: string;
  approval: ApproveData;
  /** The control for editing the amount. */
  children?: ReactNode;
};

/** The allowance as the screen's main figure, with its share of the user's balance. */
export function AllowanceFigure({ label, approval, children }: Props) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const formatFiat = useFiatFormatter({ fractionDigits: 2 });
  if (approval.isLoading) return <HeroRowSkeleton />;
  const { amountText, asset, isRevoke, isUnlimited, value } = approval;
  const hasFigure = asset.type === AssetType.ERC20 && asset.decimals !== undefined && !isUnlimited && !isRevoke;
  const amount = hasFigure ? calcTokenAmount(value, asset.decimals) : undefined;
  const digits = amount && formatAmountMaxPrecision(locale, amount);
  return (
    <View style={tw('pb-2 pt-6')} testID={ConfirmationRowComponentIDs.ALLOWANCE}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {label}
      </Text>
      {/* At enlarged text, the figure would be the smallest text on the screen if it stood beside the label. */}
      <View style={tw(isEnlarged ? 'gap-4' : 'flex-row items-center justify-between gap-4')}>
        <View style={tw(!isEnlarged && 'flex-1')}>
          {digits && `${digits} ${asset.displayName}`.length <= LONGEST_FIGURE ? (
            <Figure amount={digits} unit={asset.displayName} />
          ) : (
            <Text variant={TextVariant.HeadingLg} color={isUnlimited ? TextColor.WarningDefault : undefined}>
              {isRevoke ? strings('confirm.approval.nothing') : amountText}
            </Text>
          )}
        </View>
        {children}
      </View>
      {amount && asset.fiatRate ? (
        <Text color={TextColor.TextAlternative}>{formatFiat(asset.fiatRate.times(amount))}</Text>
      ) : null}
    </View>
  );
}

/** What the user could lose if the spender is dishonest. */
export function AllowanceRisk({ approval }: { approval: ApproveData }) {
  const tw = useTailwind();
  const formatFiat = useFiatFormatter({ fractionDigits: 2 });
  const { chainId, from, networkClientId = '', origin } = useConfirmationRequest();
  const isOwnContract = useDisplayName(approval.spender, chainId).state === TrustSignalDisplayState.Verified;
  // A site could have one of the wallet's own contracts called for its own gain.
  const isOwnRequest = isOwnContract && !isDappOrigin(origin);
  const { asset, isRevoke, tokenAddress, value } = approval;
  const isToken = asset.type === AssetType.ERC20 && asset.decimals !== undefined && !isRevoke && !isOwnRequest;
  const { tokenBalance } = useERC20TokenBalance(isToken ? tokenAddress : undefined, from, networkClientId);
  if (!isToken || !tokenBalance) return null;
  const balance = BigInt(tokenBalance);
  // The balance may be some seconds old, so "you have none" could be wrong at the worst moment.
  if (balance === 0n) return null;
  const loss = value < balance ? value : balance;
  const amount = calcTokenAmount(loss, asset.decimals);
  const symbol = asset.displayName;
  const texts = {
    symbol,
    amount: asset.fiatRate
      ? formatFiat(asset.fiatRate.times(amount))
      : `${formatAmountMaxPrecision(locale, amount)} ${symbol}`,
    percent: getPercentOf(loss, balance),
  };
  return (
    <View style={tw('gap-3 py-2')}>
      <ProgressRuler progress={texts.percent / 100} fields={10} ticksPerField={6} tone="warning" isDecoration />
      <View style={tw('flex-row gap-2')}>
        <Icon name="Warning" color={IconColor.WarningDefault} style={{ marginTop: 2 }} />
        <Text twClassName="flex-1">{strings(`confirm.approval.risk.${nameRisk(loss, balance)}`, texts)}</Text>
      </View>
    </View>
  );
}

function nameRisk(loss: bigint, balance: bigint): 'all' | 'tiny' | 'some' {
  if (loss === balance) return 'all';
  return loss * 100n < balance ? 'tiny' : 'some';
}
