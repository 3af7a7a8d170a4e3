import { Spinner, useTailwind } from '@nembra/design-system';
import { getHexEvmChainId, isCaipAssetType, parseCaipAssetType, ZERO_ADDRESS } from '@nembra/primitives';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { View } from 'react-native';
import { RouteNames } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';

/** Loads the token of a CAIP-19 id, then opens its page over the browser. */
export function AssetLoader() {
  const tw = useTailwind();
  const navigation = useNavigation();
  const close = useCloseScreen();
  const { assetId } = useParams<{ assetId?: string }>();
  const open = useEffectEvent(() => {
    const token = isCaipAssetType(assetId) && readToken(assetId);
    if (token) navigation.dispatch(StackActions.replace(RouteNames.BROWSER.ASSET_VIEW, token));
    else close();
  });
  useEffect(() => open(), []);
  return (
    <View style={tw('flex-1 items-center justify-center bg-default')}>
      <Spinner />
    </View>
  );
}

function readToken(assetId: string): { chainId: string; address: string } {
  const { chainId, assetNamespace, assetReference } = parseCaipAssetType(assetId);
  const hexChainId = getHexEvmChainId(chainId);
  if (!hexChainId) return { chainId, address: assetId };
  return { chainId: hexChainId, address: assetNamespace === 'slip44' ? ZERO_ADDRESS : assetReference };
}
