import { BannerAlert, Button, HelpText, Input, Spinner, useTailwind } from '@nembra/design-system';
import { ADDRESS_LENGTH, cleanLabel, isValidDecimals, resemblesAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { strings } from '~/locales/i18n';
import { selectAssetByKey } from '~/selectors/assets/assetList';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { isPosingAsCoin } from '~/util/assets';
import { AppLogger } from '~/util/logger';
import { goBackIfFocused } from '~/util/navigation/navUtils';
import { AddAssetFrame, type AddAssetFrameProps } from '../AddAssetFrame';
import { NetworkField } from '../NetworkField';
import type { ImportNetwork } from '../selectImportNetworks';
import { ImportTokenViewSelectorsIDs as ids } from '../testIds';
import { importCustomToken } from './importCustomToken';
import { useTokenMetadata } from './useTokenMetadata';

export type AddCustomTokenProps = Pick<AddAssetFrameProps, 'way' | 'onChangeWay'> & {
  network: ImportNetwork;
  onChooseNetwork: () => void;
  /** Used for a network that the wallet does not have: without it no node can be asked. */
  onAddNetwork: () => void;
};

const TEXT_FIELD = { autoCapitalize: 'none', autoCorrect: false } as const;

/** Adds a token by its contract address. */
export function AddCustomToken({ network, onChooseNetwork, onAddNetwork, ...frame }: AddCustomTokenProps) {
  const tw = useTailwind();
  const navigation = useNavigation();
  const { chainId } = network;
  const configuration = useSelector(selectEvmNetworkConfigurationsByChainId)[chainId];
  const networkClientId = configuration?.rpcEndpoints[configuration.defaultRpcEndpointIndex]?.networkClientId;
  const [typed, setTyped] = useState('');
  const [isTyping, setTyping] = useState(false);
  const [progress, setProgress] = useState<'idle' | 'working' | 'failed'>('idle');
  const address = typed.trim();
  const metadata = useTokenMetadata(configuration ? address : '', chainId, networkClientId);
  const { isLoading, isSmartContract, statedDecimals } = metadata;
  const isAddress = resemblesAddress(address);
  const isListed = useSelector(
    (state: RootState) => isAddress && Boolean(selectAssetByKey(state, { address, chainId })),
  );

  const symbol = cleanLabel(metadata.symbol);
  const decimals = /^\d+$/.test(metadata.decimals.trim()) ? Number(metadata.decimals) : undefined;
  const isWorking = progress === 'working';
  const isToken = isSmartContract === true && (!isListed || isWorking);
  const isComplete = isToken && symbol !== '' && isValidDecimals(decimals);
  const isUnanswered = isAddress && configuration !== undefined && !isLoading && isSmartContract === null;

  function findAddressError(): string | undefined {
    if (!address || isWorking) return undefined;
    if (!isAddress)
      return isTyping && address.length < ADDRESS_LENGTH ? undefined : strings('add_asset.errors.no_address');
    if (isSmartContract === false) return strings('add_asset.errors.no_contract', { network: network.name });
    return isListed ? strings('add_asset.errors.listed') : undefined;
  }

  async function add(): Promise<void> {
    if (!isComplete || isWorking) return;
    setProgress('working');
    try {
      await importCustomToken({ address, symbol, name: metadata.name, decimals }, chainId, networkClientId);
      setTyped('');
      setProgress('idle');
      goBackIfFocused(navigation);
    } catch (error) {
      AppLogger.error(error, 'AddCustomToken: addCustomAsset failed');
      setProgress('failed');
    }
  }

  const addressError = findAddressError();
  const hasBadDecimals = metadata.decimals !== '' && !isValidDecimals(decimals);
  return (
    <AddAssetFrame
      {...frame}
      footer={
        <>
          {progress === 'failed' ? (
            <HelpText severity="danger" testID={ids.FAILURE}>
              {strings('add_asset.errors.failed')}
            </HelpText>
          ) : null}
          <Button
            size="lg"
            isFullWidth
            isDisabled={!isComplete}
            isLoading={isWorking}
            onPress={add}
            testID={ids.ADD_BUTTON}
          >
            {strings('add_asset.add_token')}
          </Button>
        </>
      }
    >
      <View style={tw('gap-4')}>
        <NetworkField network={network} onPress={onChooseNetwork} />
        {configuration ? null : (
          <BannerAlert
            description={strings('add_asset.network_missing', { network: network.name })}
            actionButtonLabel={strings('asset_overview.add_network')}
            actionButtonOnPress={onAddNetwork}
          />
        )}
        <LabeledField label={strings('token.contract_address')} error={addressError} errorTestID={ids.ADDRESS_WARNING}>
          <Input
            {...TEXT_FIELD}
            value={typed}
            onChangeText={setTyped}
            onFocus={() => setTyping(true)}
            onBlur={() => setTyping(false)}
            placeholder="0x…"
            textVariant="body-sm"
            accessibilityLabel={strings('token.contract_address')}
            isError={addressError !== undefined}
            isReadOnly={isWorking}
            endAccessory={isLoading ? <Spinner /> : undefined}
            testID={ids.ADDRESS_INPUT}
          />
        </LabeledField>
        {isUnanswered || (isToken && statedDecimals === undefined) ? (
          <BannerAlert
            severity="warning"
            description={
              isUnanswered
                ? strings('add_asset.errors.no_answer', { network: network.name })
                : strings('add_asset.errors.no_token')
            }
            actionButtonLabel={strings('asset_overview.try_again')}
            actionButtonOnPress={metadata.retry}
          />
        ) : null}
        {isToken ? (
          <>
            {metadata.name ? (
              <LabeledField label={strings('add_asset.name')}>
                <Input value={metadata.name} isReadOnly accessibilityLabel={strings('add_asset.name')} />
              </LabeledField>
            ) : null}
            <View style={tw('flex-row gap-3')}>
              <View style={tw('flex-1')}>
                <LabeledField label={strings('add_asset.symbol')}>
                  <Input
                    {...TEXT_FIELD}
                    value={metadata.symbol}
                    onChangeText={metadata.setSymbol}
                    accessibilityLabel={strings('add_asset.symbol')}
                    testID={ids.SYMBOL_INPUT}
                  />
                </LabeledField>
              </View>
              <View style={tw('flex-1')}>
                <LabeledField label={strings('token.token_decimal')}>
                  <Input
                    value={metadata.decimals}
                    onChangeText={metadata.setDecimals}
                    inputMode="numeric"
                    accessibilityLabel={strings('token.token_decimal')}
                    isError={hasBadDecimals}
                    testID={ids.DECIMAL_INPUT}
                  />
                </LabeledField>
              </View>
            </View>
            {hasBadDecimals ? (
              <HelpText severity="danger">{strings('add_asset.errors.decimals')}</HelpText>
            ) : statedDecimals !== undefined && decimals !== undefined && decimals !== Number(statedDecimals) ? (
              <HelpText severity="warning">
                {strings('add_asset.other_decimals', { decimals: statedDecimals })}
              </HelpText>
            ) : null}
          </>
        ) : null}
        {isPosingAsCoin(symbol, configuration?.nativeCurrency) ? (
          <BannerAlert
            severity="warning"
            description={strings('token.poses_as_coin', {
              ticker: symbol,
              network: network.name,
            })}
          />
        ) : (
          <HelpText color="text-alternative">{strings('add_asset.trust_warning')}</HelpText>
        )}
      </View>
    </AddAssetFrame>
  );
}
