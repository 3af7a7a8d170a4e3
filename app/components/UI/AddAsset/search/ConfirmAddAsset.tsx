import { BannerAlert, Button, ButtonRow, HelpText, Screen, useControlWords, useTailwind } from '@nembra/design-system';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { addNetworkIfMissing } from '~/components/UI/Networks';
import { getPunctuation } from '~/locales/getPunctuation';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { selectSearchNetworks } from '../selectImportNetworks';
import { ImportTokenViewSelectorsIDs as ids } from '../testIds';
import { AddAssetTokenRow } from './AddAssetTokenRow';
import { getTokenSearchRowKey, type ImportRecord } from './importRecords';

export type ConfirmAddAssetParams = { selectedAsset: ImportRecord[]; addTokenList: () => Promise<void> };

/** Shows the selected tokens for review, and adds them with the networks that they need. */
export function ConfirmAddAsset() {
  const tw = useTailwind();
  const words = useControlWords();
  const navigation = useNavigation();
  const { selectedAsset, addTokenList } = useParams<ConfirmAddAssetParams>();
  const networks = useSelector(selectSearchNetworks);
  const [progress, setProgress] = useState<'idle' | 'working' | 'failed'>('idle');
  const isImporting = useRef(false);
  const chainIds = [...new Set(selectedAsset.map(({ chainId }) => chainId))];
  const missing = networks.filter((network) => network.missing && chainIds.includes(network.chainId));
  const isOne = selectedAsset.length === 1;

  async function confirm(): Promise<void> {
    if (isImporting.current) return;
    isImporting.current = true;
    setProgress('working');
    try {
      for (const chainId of chainIds) await addNetworkIfMissing(chainId);
      await addTokenList();
      // Also closes the search, and returns to the list from which it was opened.
      if (navigation.isFocused()) navigation.dispatch(StackActions.pop(2));
    } catch (error) {
      AppLogger.error(error, 'ConfirmAddAsset: failed to import tokens');
      isImporting.current = false;
      setProgress('failed');
    }
  }

  return (
    <Screen
      onBack={navigation.goBack}
      isScrollable={false}
      testID={ids.CONFIRM_CONTAINER}
      footer={
        <>
          {progress === 'failed' ? (
            <HelpText severity="danger" testID={ids.FAILURE}>
              {strings('add_asset.errors.failed')}
            </HelpText>
          ) : null}
          <ButtonRow>
            <Button
              isFullWidth
              variant="secondary"
              size="lg"
              isDisabled={progress === 'working'}
              onPress={navigation.goBack}
            >
              {words.cancel}
            </Button>
            <Button
              isFullWidth
              size="lg"
              isLoading={progress === 'working'}
              onPress={confirm}
              testID={ids.CONFIRM_BUTTON}
            >
              {strings(isOne ? 'add_asset.add_token' : 'add_asset.add_tokens')}
            </Button>
          </ButtonRow>
        </>
      }
    >
      <RecycledList
        data={selectedAsset}
        keyExtractor={getTokenSearchRowKey}
        extraData={networks}
        renderItem={({ item }) => (
          <View style={tw('flex-row pb-5')}>
            <AddAssetTokenRow
              asset={item}
              networkName={networks.find(({ chainId }) => chainId === item.chainId)?.name}
            />
          </View>
        )}
        showsVerticalScrollIndicator={false}
        ListHeaderComponent={
          <PageTitle
            title={strings(isOne ? 'add_asset.confirm_one' : 'add_asset.confirm_many')}
            description={strings('add_asset.trust_warning')}
          />
        }
        ListFooterComponent={
          missing.length > 0 ? (
            <BannerAlert
              description={strings('add_asset.adds_networks', {
                networks: missing.map(({ name }) => name).join(getPunctuation().comma),
              })}
            />
          ) : null
        }
      />
    </Screen>
  );
}
