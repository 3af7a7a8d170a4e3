import { Screen, SegmentedControl, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector, useStore } from 'react-redux';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { useShownNfts } from '~/components/UI/NftMedia';
import { useRefreshTokens } from '~/components/UI/Tokens';
import { useHoldings } from '~/hooks/useHoldings';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { openReceive } from '~/screens/Accounts';
import { selectHoldingsStatus } from '~/selectors/assets/holdingsStatus';
import type { RootState } from '~/store/types';
import { getFirstScreen } from '../handleSendPageNavigation';
import { isOnChainType } from '../isOnChainType';
import { useSendContext } from '../SendContext';
import { selectNameOfAnyNetwork } from '../selectNameOfAnyNetwork';
import { SendAssetSelectorsIDs as ids } from '../testIds';
import type { SendAsset } from '../types';
import { useSendScreenNavigation } from '../useSendScreenNavigation';
import type { HighlightedEntry } from './HighlightedItem';
import { SendNftList } from './SendNftList';
import { SendTokenList } from './SendTokenList';
import { type SendToken, selectSendTokens } from './selectSendTokens';

export function Asset() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { predefinedRecipient, updateAsset } = useSendContext();
  const requestedChainId = predefinedRecipient?.requestedChainId;
  const network = useSelector((state: RootState) => selectNameOfAnyNetwork(state, requestedChainId));
  const { gotToSendScreen } = useSendScreenNavigation();
  const all = useSelector(selectSendTokens);
  // Assets on another kind of chain cannot reach the recipient.
  const canArrive = ({ chainId }: { chainId: string }) =>
    !predefinedRecipient || isOnChainType(chainId, predefinedRecipient.chainType);
  const tokens = all.filter(({ asset }) => canArrive(asset));
  const whyEmpty = useWhyEmpty(all.length > 0);
  const nfts = useShownNfts().filter(canArrive);
  const [kind, setKind] = useState<'tokens' | 'nfts'>('tokens');
  const [query, setQuery] = useState('');
  const rank = ({ asset }: SendToken) => (asset.chainId === requestedChainId ? 0 : 1);
  const found = tokens.filter((token) => matches(token, query)).sort((one, other) => rank(one) - rank(other));
  const noMatch: HighlightedEntry = { name: strings('send.no_match'), icon: 'Search' };

  function choose(asset: SendAsset): void {
    updateAsset(asset);
    gotToSendScreen(getFirstScreen(asset));
  }

  return (
    <Screen testID={ids.CONTAINER} title={strings('send.title')} onBack={goBack} isScrollable={false} hasGutter={false}>
      <View style={tw('px-6 pb-2')}>
        <PageTitle
          title={strings('send.asset_title')}
          description={requestedChainId && strings('send.requested_network', { network })}
        />
        {nfts.length > 0 ? (
          <SegmentedControl
            value={kind}
            onChange={(chosen) => setKind(chosen as typeof kind)}
            options={[
              { value: 'tokens', label: strings('homepage.sections.tokens'), testID: ids.TOKENS_TAB },
              { value: 'nfts', label: strings('homepage.sections.nfts'), testID: ids.NFTS_TAB },
            ]}
            twClassName="-mt-2 mb-4"
          />
        ) : null}
        {tokens.length > 0 || nfts.length > 0 ? (
          <SearchTextField
            testID={ids.SEARCH_INPUT}
            value={query}
            onChangeText={setQuery}
            placeholder={strings('send.search')}
            twClassName={nfts.length > 0 ? undefined : '-mt-2'}
          />
        ) : null}
      </View>
      {kind === 'nfts' && nfts.length > 0 ? (
        <SendNftList nfts={nfts} query={query} onSelect={choose} />
      ) : (
        <SendTokenList
          tokens={found}
          highlighted={found.length > 0 ? undefined : tokens.length > 0 ? noMatch : whyEmpty}
          onSelect={choose}
        />
      )}
    </Screen>
  );
}

/**
 * Explains why the list is empty, and offers the next step. `hasOthers` is true if there are tokens, but none that the
 * recipient's address can receive.
 */
function useWhyEmpty(hasOthers: boolean): HighlightedEntry {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const { amounts } = useHoldings();
  const { holdsAnything } = useSelector(selectHoldingsStatus);
  const refresh = useRefreshTokens();
  const entry = (name: string, buttonLabel: string, onPress: () => void): HighlightedEntry => ({
    name,
    icon: 'Wallet',
    actions: [{ buttonLabel, onPress }],
  });

  if (amounts === 'loading') return { name: strings('send.empty.loading'), icon: 'Wallet', isLoading: true };
  if (amounts === 'unknown') return entry(strings('send.empty.unknown'), strings('homepage.try_again'), refresh);
  if (holdsAnything) {
    const openNetworks = () => navigate(RouteNames.SHEET.NETWORK_MANAGER);
    const reason = hasOthers ? 'other_chain' : 'elsewhere';
    return entry(strings(`send.empty.${reason}`), strings('send.empty.networks'), openNetworks);
  }
  return entry(strings('send.empty.nothing'), strings('send.empty.receive'), () =>
    openReceive(navigate, store.getState()),
  );
}

function matches({ asset, networkName }: SendToken, query: string): boolean {
  const words = `${asset.name} ${asset.symbol} ${networkName}`.toLowerCase();
  return query
    .toLowerCase()
    .split(/\s+/)
    .every((wanted) => words.includes(wanted) || asset.address.toLowerCase() === wanted);
}
