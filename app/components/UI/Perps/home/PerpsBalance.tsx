import {
  Button,
  ButtonRow,
  Figure,
  KeyValueRow,
  maskOf,
  SensitiveTextLength,
  ShareRuler,
  Skeleton,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import type { PerpsAccountState } from '@nembra/perps-controller';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatPercentage, formatPerpsFunds, formatPnl } from '~/util/perps';
import { usePerpsLineState } from '../hooks/usePerpsConnectionState';
import { usePerpsLiveAccount } from '../hooks/usePerpsLiveAccount';
import { useMoneyOnItsWay } from '../money/PerpsProgressBar';
import { PerpsHomeViewSelectorsIDs as ids } from '../testIds';
import { usePerpsTrading } from '../trading/usePerpsTrading';

const CENTS = { minimumDecimals: 2, maximumDecimals: 2, stripTrailingZeros: false, ranges: [] };

/** The account's balance at the exchange, the part used as margin, and its profit or loss. */
export function PerpsBalance({ onWithdraw }: { onWithdraw: () => void }) {
  const tw = useTailwind();
  const { account } = usePerpsLiveAccount({ throttleMs: 1_000 });
  const { isLive } = usePerpsLineState();
  const isHidden = useSelector(selectPrivacyMode);
  const { deposit } = usePerpsTrading();
  const moving = useMoneyOnItsWay();

  if (!account) {
    return (
      <View style={tw('gap-3 pb-6')} testID={ids.BALANCE}>
        <Skeleton height={64} width={220} />
        <Skeleton height={24} width={180} />
      </View>
    );
  }
  const { inUse, available } = getParts(account);
  const write = (dollars: number) => (isHidden ? maskOf(SensitiveTextLength.Short) : formatPerpsFunds(dollars, CENTS));
  const isMoneyAtWork = inUse > 0;
  const shares = [
    { label: strings('perps.home.in_use'), part: inUse, value: write(inUse), color: 'tokens' },
    { label: strings('perps.home.available'), part: available, value: write(available), color: 'rest' },
  ] as const;
  const hasMoney = inUse + available > 0;
  return (
    <View style={tw('gap-2 pb-6')} testID={ids.BALANCE}>
      <Figure
        amount={formatPerpsFunds(account.totalBalance, CENTS)}
        isHidden={isHidden}
        color={isLive ? TextColor.TextDefault : TextColor.TextAlternative}
      />
      {isMoneyAtWork ? <PerpsUnrealizedPnlRow account={account} isHidden={isHidden} isOld={!isLive} /> : null}
      {hasMoney ? (
        <View style={tw('pt-4')}>
          {/* The bar below belongs to a pending deposit or withdrawal, and a second bar could be confused with it. */}
          {moving.deposit || moving.withdrawal ? (
            shares.map(({ label, value }) => <KeyValueRow key={label} keyLabel={label} value={value} />)
          ) : (
            <ShareRuler isStale={!isLive} shares={shares} />
          )}
        </View>
      ) : null}
      <View style={tw('pt-4')}>
        <ButtonRow>
          {hasMoney ? (
            <Button isFullWidth variant="secondary" onPress={onWithdraw} testID={ids.WITHDRAW_BUTTON}>
              {strings('perps.withdraw')}
            </Button>
          ) : null}
          <Button isFullWidth onPress={() => void deposit()} testID={ids.ADD_FUNDS_BUTTON}>
            {strings('perps.add_funds')}
          </Button>
        </ButtonRow>
      </View>
      {isLive ? null : (
        <Text variant="body-sm" color={TextColor.TextAlternative} testID={ids.OLD_FIGURES}>
          {strings('perps.old_figures')}
        </Text>
      )}
    </View>
  );
}

/** The unrealized profit or loss of all open positions. */
export function PerpsUnrealizedPnlRow({
  account,
  isHidden,
  isOld,
}: {
  account: PerpsAccountState;
  isHidden: boolean;
  isOld: boolean;
}) {
  const pnl = Number(account.unrealizedPnl);
  // The account's return is already in percent, unlike a position's.
  const text = `${formatPnl(pnl)} (${formatPercentage(account.returnOnEquity, 1)})`;
  const color =
    isOld || isHidden ? TextColor.TextAlternative : pnl < 0 ? TextColor.ErrorDefault : TextColor.SuccessDefault;
  return (
    <Text color={TextColor.TextAlternative} testID={ids.UNREALIZED_PNL}>
      <Text color={color}>{isHidden ? maskOf(SensitiveTextLength.Medium) : text}</Text>{' '}
      {strings('perps.home.on_open_positions')}
    </Text>
  );
}

function getParts({ totalBalance, spendableBalance }: PerpsAccountState) {
  const read = (text: string) => Math.max(0, Number(text) || 0);
  const available = Math.min(read(spendableBalance), read(totalBalance));
  return { available, inUse: read(totalBalance) - available };
}
