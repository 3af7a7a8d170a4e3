import { AvatarNetwork, Button, HelpText, Input, Screen, Spinner, toast, useTailwind } from '@nembra/design-system';
import { NftError } from '@nembra/nft-controller';
import type { Hex } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { NetworkListBottomSheet } from '~/components/UI/Networks';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectEvmChainId, selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { getNetworkBadgeSource } from '~/util/assets';
import { AppLogger } from '~/util/logger';
import { goBackIfFocused } from '~/util/navigation/navUtils';
import { TraceName, trace } from '~/util/trace';
import { NftTestIds as ids } from '../testIds';
import { getAddressError, getTokenIdError } from './addressErrors';
import { useSmartContractCheck } from './useSmartContractCheck';

const TEXT_FIELD = { autoCapitalize: 'none', autoCorrect: false } as const;

/** Adds an NFT by its address and number. The chain must confirm that the account owns it. */
export function AddCustomCollectible() {
  const tw = useTailwind();
  const navigation = useNavigation();
  const networks = useSelector(selectEvmNetworkConfigurationsByChainId);
  const selectedChainId = useSelector(selectEvmChainId);
  const [chainId, setChainId] = useState<Hex>(selectedChainId);
  const [isChoosing, setChoosing] = useState(false);
  const [address, setAddress] = useState('');
  const [tokenId, setTokenId] = useState('');
  const [touched, setTouched] = useState({ address: false, tokenId: false });
  const [isWorking, setWorking] = useState(false);
  const [failure, setFailure] = useState<NftError['reason'] | 'unreachable'>();
  const network = networks[chainId];
  const networkClientId = network?.rpcEndpoints[network.defaultRpcEndpointIndex]?.networkClientId;
  const { isLoading, isSmartContract } = useSmartContractCheck(address, chainId, networkClientId);
  const addressError = getAddressError(address, isSmartContract);
  const tokenIdError = getTokenIdError(tokenId);
  const change = (set: (text: string) => void) => (text: string) => {
    set(text);
    setFailure(undefined);
  };

  async function add(): Promise<void> {
    if (isWorking || addressError || tokenIdError || !networkClientId) return;
    setWorking(true);
    setFailure(undefined);
    try {
      const { NetworkEnablementController, NftController } = EngineHolder.context;
      await trace({ name: TraceName.ImportNfts }, () => NftController.addNft(address.trim(), tokenId, networkClientId));
      if (!NetworkEnablementController.isNetworkEnabled(chainId)) NetworkEnablementController.enableNetwork(chainId);
      toast({ title: strings('collectible.added'), severity: 'success' });
      goBackIfFocused(navigation);
    } catch (error) {
      if (!(error instanceof NftError)) AppLogger.error(error, 'An NFT could not be added');
      setFailure(error instanceof NftError ? error.reason : 'unreachable');
    }
    setWorking(false);
  }

  return (
    <View style={tw('flex-1')}>
      <Screen
        title={strings('wallet.add_collectibles')}
        onBack={navigation.goBack}
        footer={
          <>
            {failure ? (
              <HelpText severity="danger" testID={ids.ADD_FAILURE}>
                {strings(`collectible.failure.${failure}`, { network: network?.name ?? '' })}
              </HelpText>
            ) : null}
            <Button
              size="lg"
              isFullWidth
              isDisabled={addressError !== '' || tokenIdError !== ''}
              isLoading={isWorking}
              onPress={add}
              testID={ids.ADD_BUTTON}
            >
              {strings('collectible.add')}
            </Button>
          </>
        }
      >
        <View style={tw('gap-4')}>
          <FieldButton
            label={strings('asset_details.network')}
            value={network?.name ?? ''}
            startAccessory={<AvatarNetwork size="sm" name={network?.name ?? ''} src={getNetworkBadgeSource(chainId)} />}
            onPress={() => setChoosing(true)}
            testID={ids.ADD_NETWORK}
          />
          <LabeledField
            label={strings('token.contract_address')}
            error={touched.address && addressError ? addressError : undefined}
            errorTestID={ids.ADD_ADDRESS_ERROR}
          >
            <Input
              {...TEXT_FIELD}
              value={address}
              onChangeText={change(setAddress)}
              onBlur={() => setTouched({ ...touched, address: true })}
              placeholder="0x…"
              textVariant="body-sm"
              accessibilityLabel={strings('token.contract_address')}
              isError={touched.address && addressError !== ''}
              isReadOnly={isWorking}
              endAccessory={isLoading ? <Spinner /> : undefined}
              testID={ids.ADD_ADDRESS}
            />
          </LabeledField>
          <LabeledField
            label={strings('nft_details.token_id')}
            error={touched.tokenId && tokenIdError ? tokenIdError : undefined}
            errorTestID={ids.ADD_TOKEN_ID_ERROR}
          >
            <Input
              {...TEXT_FIELD}
              value={tokenId}
              onChangeText={change(setTokenId)}
              onBlur={() => setTouched({ ...touched, tokenId: true })}
              inputMode="numeric"
              accessibilityLabel={strings('nft_details.token_id')}
              isError={touched.tokenId && tokenIdError !== ''}
              isReadOnly={isWorking}
              testID={ids.ADD_TOKEN_ID}
            />
          </LabeledField>
        </View>
      </Screen>
      {isChoosing ? (
        <NetworkListBottomSheet
          networks={Object.values(networks)}
          selectedChainId={chainId}
          onSelect={(id) => setChainId(id as Hex)}
          onClose={() => setChoosing(false)}
        />
      ) : null}
    </View>
  );
}
