import { type CardFundingToken, FundingStatus } from '@nembra/card-controller';
import { type BottomSheetRef, Text, TextColor, ToastSeverity, toast } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { spendFirst } from '~/core/Card';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { selectCardFundingTokens, selectIsCardAuthenticated } from '~/selectors/cardController';
import { useParams } from '~/util/navigation/navUtils';
import { CardAssetItem, nameOfAsset } from '../home/CardAssetItem';
import { useCardAssetBalances } from '../hooks/useCardAssetBalances';
import { usePriorityToken } from '../hooks/usePriorityToken';
import { getCardProviderErrorMessage } from '../signIn/getCardProviderErrorMessage';
import { getAssetBalanceKey } from '../util/fundingTokens';

const { CARD } = RouteNames;

/**
 * Shows the tokens that the card spends, in their order, and those that it could spend. A press moves a token to the
 * first place.
 */
export function AssetSelectionSheet() {
  const { goBack } = useNavigation();
  const { onSelect } = useParams<NonNullable<RouteParams[typeof CARD.MODALS.ASSET_SELECTION]>>();
  const isAuthenticated = useSelector(selectIsCardAuthenticated);
  const tokens = useSelector(selectCardFundingTokens);
  const priorityToken = usePriorityToken();
  const balances = useCardAssetBalances(tokens);
  const sheet = useRef<BottomSheetRef>(null);

  const press = (token: CardFundingToken) =>
    sheet.current?.onCloseBottomSheet(() => {
      if (onSelect) onSelect(token);
      else if (!isAuthenticated) openCardScreen(CARD.AUTHENTICATION, { showAuthPrompt: true });
      else if (token.fundingStatus !== FundingStatus.NotEnabled) void putFirst(token);
      else {
        const { address, caipChainId, walletAddress: owner } = token;
        openCardScreen(CARD.SPENDING_LIMIT, { flow: 'enable', token: { address, caipChainId, owner } });
      }
    });

  return (
    <TitledSheet ref={sheet} title={strings('card.assets.title')} goBack={goBack}>
      <Text color={TextColor.TextAlternative} twClassName="pb-2">
        {strings(onSelect ? 'card.assets.choose' : 'card.assets.order')}
      </Text>
      {tokens.map((token) => (
        <CardAssetItem
          key={getAssetBalanceKey(token)}
          token={token}
          balance={balances.get(getAssetBalanceKey(token))}
          isSelected={priorityToken !== undefined && getAssetBalanceKey(priorityToken) === getAssetBalanceKey(token)}
          onPress={() => press(token)}
        />
      ))}
    </TitledSheet>
  );
}

/** The sheet is in a separate stack that does not contain the card's screens. */
const openCardScreen = (screen: string, params: object) =>
  NavigationHolder.navigation?.navigate(CARD.ROOT, { screen: CARD.HOME, params: { screen, params } });

async function putFirst(token: CardFundingToken): Promise<void> {
  try {
    await spendFirst(token);
    toast({
      title: nameOfAsset(token),
      description: strings('card.assets.changed'),
      severity: ToastSeverity.Success,
    });
  } catch (error) {
    toast({
      title: strings('card.assets.failed'),
      description: getCardProviderErrorMessage(error),
      severity: ToastSeverity.Danger,
    });
  }
}
