/*
 * Stacks up to four notices about a token: its network is not in the wallet, its symbol imitates
 * the network's coin, it is unverified, or its balance is old or could not be read. Each has its
 * own condition, so several can show at once. The facts come in as props, except for the
 * verification, which is read from the store. The balance serves twice: its amount limits the
 * unverified warning to held tokens, and its status brings up the help link.
 */
import { BannerAlert, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { HelpLinks } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectIsTokenUnverified } from '~/selectors/assets/vouchedAssets';
import type { RootState } from '~/store/types';
import { describeUnverifiedToken, isPosingAsCoin } from '~/util/assets';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import { TokenOverviewSelectorsIDs as ids } from '../testIds';
import type { Token } from '../useToken';
import type { TokenBalance } from './useTokenBalance';
import type { TokenNetwork } from './useTokenNetwork';

export type TokenNoticesProps = {
  token: Token;
  network: TokenNetwork;
  balance: TokenBalance;
  /** Used when the wallet knows how to add the network. */
  onAddNetwork: () => void;
};

/** Warnings about the token or its network, below the balance. */
export function TokenNotices({ token, network, balance, onAddNetwork }: TokenNoticesProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const isUnverified = useSelector((state: RootState) => selectIsTokenUnverified(state, token));
  // The wallet checks only held tokens against the token lists.
  const isHeld = Number(balance.amount) > 0;
  // An unknown amount turns into NaN, which is not above 0, so the unverified warning waits for a
  // known amount. The symbol notice skips native tokens, which carry the network's ticker by
  // right. The add button calls onAddNetwork only if there is a known configuration to add, and
  // otherwise opens the AddNetwork screen.
  return (
    <>
      {network.isInWallet ? null : (
        <BannerAlert
          testID={ids.NETWORK_NOTICE}
          twClassName="mb-4"
          description={strings('asset_overview.network_missing', { network: network.name })}
          actionButtonLabel={strings('asset_overview.add_network')}
          actionButtonOnPress={network.popular ? onAddNetwork : () => navigate('AddNetwork')}
        />
      )}
      {!token.isNative && isPosingAsCoin(token.symbol, network.ticker) ? (
        <BannerAlert
          testID={ids.SYMBOL_NOTICE}
          severity="warning"
          twClassName="mb-4"
          description={strings('token.poses_as_coin', { ticker: token.symbol ?? '', network: network.name })}
        />
      ) : null}
      {isUnverified && isHeld ? (
        <BannerAlert
          severity="warning"
          twClassName="mb-4"
          title={strings('token.unverified')}
          description={describeUnverifiedToken(token.address)}
        />
      ) : null}
      {balance.status === 'old' || balance.status === 'failed' ? (
        <BalanceTroubleshooting symbol={token.symbol} />
      ) : null}
    </>
  );
}

/**
 * The whole box is one press target with the role of a link; the coloured words inside only mark
 * it as such and have no press handler of their own.
 */
function BalanceTroubleshooting({ symbol }: { symbol?: string }) {
  const tw = useTailwind();
  // The symbol can be missing. Filtering before the join keeps a double space out: the parts a,
  // undefined and b give "a b", followed by one space before the coloured words.
  const trouble = [strings('asset_overview.were_unable'), symbol, strings('asset_overview.balance')];
  return (
    <Touchable
      accessibilityRole="link"
      onPress={() => openInBrowser(HelpLinks.TOKEN_BALANCE)}
      style={tw('mb-4 rounded-xl border border-warning-default bg-warning-muted px-4 py-3')}
      pressedStyle={tw('opacity-50')}
      testID={ids.BALANCE_NOTICE}
    >
      <Text variant={TextVariant.BodySm}>
        {`${trouble.filter(Boolean).join(' ')} `}
        <Text variant={TextVariant.BodySm} color={TextColor.PrimaryDefault}>
          {strings('asset_overview.troubleshooting_missing')}
        </Text>
        {` ${strings('asset_overview.for_help')}`}
      </Text>
    </Touchable>
  );
}
