/*
 * Lets the user turn the IPFS gateway on or off and pick which one to use. The stored address
 * drives both parts: undefined means that the switch is off, and an address is shown in a field
 * that opens a sheet of choices. The sheet looks for available gateways and writes the pick to the
 * preferences controller, from where it comes back through the selector.
 */
import { Spinner, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useQuery } from '@tanstack/react-query';
import { Platform, View } from 'react-native';
import { useSelector } from 'react-redux';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { OptionsSheet } from '~/component-library/components/Select/OptionPickerSheet';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectIpfsGatewayUrl } from '~/selectors/preferencesController';
import { SecurityOptionToggle } from '../controls/Setting';
import { useShowOverlay } from '../controls/SettingsPage';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';
import { findAvailableGateways } from './ipfsGateways';

export function IPFSGatewaySettings() {
  const show = useShowOverlay();
  // The controls keep no copy of this value, so they change only when the controller's state does.
  const gatewayUrl = useSelector(selectIpfsGatewayUrl);
  const title = strings('app_settings.ipfs_gateway');
  return (
    <SecurityOptionToggle
      testID={ids.IPFS_GATEWAY_SECTION}
      title={title}
      description={strings('app_settings.ipfs_gateway_desc')}
      value={gatewayUrl !== undefined}
      onOptionUpdated={(isOn) => EngineHolder.context.PreferencesController.setIsIpfsGatewayEnabled(isOn)}
    >
      {gatewayUrl ? (
        <FieldButton
          testID={ids.IPFS_GATEWAY_SELECTED}
          label={title}
          value={gatewayUrl}
          onPress={() => show((close) => <GatewaySheet value={gatewayUrl} onClose={close} />)}
        />
      ) : null}
    </SecurityOptionToggle>
  );
}

// Gateways are contacted only when this sheet opens, so that viewing the settings sends no requests.
function GatewaySheet(props: { value: string; onClose: () => void }) {
  const tw = useTailwind();
  // With a gcTime of 0 the result is dropped once the sheet is gone, so availability is checked
  // again at the next opening. The network mode lets the check run even when the query library
  // believes the device is offline.
  const { data: gateways } = useQuery({
    queryKey: ['availableIpfsGateways'],
    // The search is told whether it runs in a browser, which is the case on the web platform only.
    queryFn: () => findAvailableGateways({ isBrowser: Platform.OS === 'web' }),
    gcTime: 0,
    networkMode: 'always',
  });
  // The sheet's body has three states: a spinner while gateways is undefined, a text when the list
  // is empty, and otherwise just the options.
  return (
    <OptionsSheet
      {...props}
      title={strings('app_settings.ipfs_gateway')}
      options={gateways?.map(({ value }) => ({ value, label: value })) ?? []}
      onChange={(url) => EngineHolder.context.PreferencesController.setIpfsGateway(url)}
    >
      {gateways?.length ? null : (
        <View style={tw('min-h-14 items-center justify-center')}>
          {gateways ? (
            <Text color={TextColor.TextAlternative}>{strings('app_settings.ipfs_gateway_none')}</Text>
          ) : (
            <Spinner />
          )}
        </View>
      )}
    </OptionsSheet>
  );
}
