/*
 * Offers a network's endpoints for choosing or deleting and holds the two fields for a new one,
 * while UrlListSheet handles loading, errors and closing. For each row it works out beforehand the
 * whole form that choosing or deleting the row would give, so the sheet only has to pass one of
 * them to onCommit. The typed address and name are state here, and checking a new entry turns them
 * into either an error text or the next form.
 */
import { Input } from '@nembra/design-system';
import { RpcEndpointType } from '@nembra/primitives';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { strings } from '~/locales/i18n';
import { selectIsRpcFailoverEnabled } from '~/selectors/featureFlagController/networks';
import { NetworkDetailsViewSelectorsIDs as ids } from '../testIds';
import { describeEndpoint } from './describeEndpoint';
import { findRpcUrlFault } from './fieldRules';
import { URL_INPUT } from './NetworkFields';
import { appendRpcItemToFormState, withoutEndpoint } from './networkForm';
import { getRpcEndpointChainIdMatchErrorMessage } from './probeEndpoint';
import { UrlListSheet, type UrlRow, type UrlSheetProps } from './UrlListSheet';

/** The list of a network's endpoints. A new one must serve the network's chain. */
export function RpcEndpointModals({ form, ...props }: UrlSheetProps) {
  const [url, setUrl] = useState('');
  const [name, setName] = useState('');
  const isFailoverOn = useSelector(selectIsRpcFailoverEnabled);
  const urlLabel = strings('networks.network_rpc_url_label');
  const nameLabel = strings('networks.optional', { label: strings('app_settings.network_rpc_name_label') });

  const rows = form.rpcEndpoints.map((endpoint, index): UrlRow => {
    const isSelected = index === form.defaultRpcEndpointIndex;
    const { title, description } = describeEndpoint(endpoint);
    // The default provider's endpoint cannot be deleted, because it is needed when the user's own does not answer.
    const canGo = !isSelected && endpoint.type !== RpcEndpointType.Nodara;
    // With endpoints A, B and C and B as the default (index 1), deleting A gives [B, C] with
    // default index 0. B's own row gets no deletion until another endpoint is the default.
    return {
      url: endpoint.url,
      title: isFailoverOn && endpoint.failoverUrls?.length ? strings('networks.with_failover', { title }) : title,
      description,
      isSelected,
      selected: { ...form, defaultRpcEndpointIndex: index },
      deleted: canGo ? withoutEndpoint(form, index) : undefined,
    };
  });

  // The sheet tells failure from success by the type of the result: a string is shown as an error,
  // a form is committed. The local check goes first, so the endpoint is only asked if the address
  // is well formed and not listed yet.
  async function validateNewRpcEndpointForSheet() {
    const existingUrls = rows.map((row) => row.url);
    const fault =
      findRpcUrlFault(url, existingUrls) ?? (await getRpcEndpointChainIdMatchErrorMessage(url, form.chainId));
    // A name of spaces only is left out of the new endpoint, whose row then has the address as its
    // title.
    return fault ?? appendRpcItemToFormState(form, url, name.trim());
  }

  return (
    <UrlListSheet
      {...props}
      testIDs={{ add: ids.ADD_RPC_BUTTON, error: ids.RPC_SHEET_SUBMIT_ERROR }}
      title={strings('networks.choose_rpc')}
      addLabel={strings('app_settings.add_rpc_url')}
      failureText={strings('app_settings.rpc_sheet_network_update_failed')}
      rows={rows}
      canSubmit={url !== ''}
      checkNewEntry={validateNewRpcEndpointForSheet}
      onAdded={() => {
        // The sheet calls this only after a successful commit, so after a rejected one the user
        // can still correct what was typed.
        setUrl('');
        setName('');
      }}
    >
      <LabeledField label={urlLabel}>
        <Input
          {...URL_INPUT}
          testID={ids.RPC_URL_INPUT}
          accessibilityLabel={urlLabel}
          value={url}
          onChangeText={(text) => setUrl(text.trim())}
        />
      </LabeledField>
      <LabeledField label={nameLabel}>
        <Input testID={ids.RPC_NAME_INPUT} accessibilityLabel={nameLabel} value={name} onChangeText={setName} />
      </LabeledField>
    </UrlListSheet>
  );
}
