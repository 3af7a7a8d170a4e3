import {
  ButtonIcon,
  HelpText,
  IconColor,
  Input,
  type InputProps,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { useState } from 'react';
import { View } from 'react-native';
import { FieldButton } from '~/component-library/components/Form/FieldButton';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { strings } from '~/locales/i18n';
import { formatRpcUrlForDisplay, stripProtocol } from '~/util/networks';
import { NetworkDetailsViewSelectorsIDs as ids } from '../testIds';
import { defaultEndpointOf, defaultExplorerOf, type NetworkForm } from './networkForm';
import type { NetworkValidation } from './useNetworkValidation';

type FieldProps = {
  form: NetworkForm;
  onChange: (changes: Partial<NetworkForm>) => void;
  validation: NetworkValidation;
  /**
   * Whether the network is stored already. Its addresses are then edited in their own sheets, and its chain id is
   * fixed.
   */
  isStored: boolean;
};
type ListFieldProps = FieldProps & { onOpenList: () => void };

export const URL_INPUT: InputProps = {
  autoCapitalize: 'none',
  autoCorrect: false,
  inputMode: 'url',
  placeholder: 'https://',
};

export function NetworkNameField({ form, onChange }: FieldProps) {
  const label = strings('app_settings.network_name_label');
  return (
    <LabeledField label={label}>
      <Input
        testID={ids.NETWORK_NAME_INPUT}
        accessibilityLabel={label}
        autoCorrect={false}
        value={form.name}
        onChangeText={(name) => onChange({ name })}
      />
    </LabeledField>
  );
}

export function RpcUrlField({ form, onChange, validation, isStored, onOpenList }: ListFieldProps) {
  const { rpcUrlFault, warningRpcUrl, probe, chainId } = validation;
  const [isTyping, setIsTyping] = useState(false);
  const label = strings('networks.network_rpc_url_label');
  const endpoint = defaultEndpointOf(form);
  const error = (endpoint.url && !isTyping ? rpcUrlFault : undefined) ?? warningRpcUrl;

  function changeUrl(text: string): void {
    const changed = { ...endpoint, url: text.trim() };
    onChange({ rpcEndpoints: form.rpcEndpoints.map((other) => (other === endpoint ? changed : other)) });
  }

  return (
    <LabeledField label={label} error={error} errorTestID={ids.RPC_WARNING_BANNER}>
      {isStored ? (
        <FieldButton
          testID={ids.ICON_BUTTON_RPC}
          label={label}
          value={formatRpcUrlForDisplay(endpoint.url)}
          onPress={onOpenList}
        />
      ) : (
        <Input
          {...URL_INPUT}
          testID={ids.RPC_URL_INPUT}
          accessibilityLabel={label}
          value={endpoint.url}
          isError={error !== undefined}
          onChangeText={changeUrl}
          onFocus={() => setIsTyping(true)}
          // Checked only after typing, because an incomplete address may belong to somebody else.
          onBlur={() => {
            setIsTyping(false);
            if (!rpcUrlFault) void probe(endpoint.url);
          }}
          endAccessory={
            chainId && !rpcUrlFault ? (
              <ListButton testID={ids.ICON_BUTTON_RPC} name={label} onPress={onOpenList} />
            ) : null
          }
        />
      )}
    </LabeledField>
  );
}

export function NetworkChainSymbolFields({
  form,
  onChange,
  validation,
  isStored,
  onExplain,
}: FieldProps & { onExplain: () => void }) {
  const tw = useTailwind();
  // At enlarged text, the labels are wider than half of the screen.
  const isStacked = useIsTextEnlarged();
  const { suggestedChainId, warningSymbol, validatedSymbol } = validation;
  const chainLabel = strings('app_settings.network_chain_id_label');
  const symbolLabel = strings('app_settings.network_symbol_label');
  const chainIdFault = form.chainId && form.chainId !== '0x' ? validation.chainIdFault : undefined;

  return (
    <View style={tw('gap-2')}>
      <View style={tw(isStacked ? 'gap-3' : 'flex-row items-end gap-3')}>
        <View style={isStacked ? undefined : tw('flex-1')}>
          <LabeledField
            label={chainLabel}
            labelEndAccessory={
              <ButtonIcon
                iconName="Info"
                size="sm"
                iconProps={{ color: IconColor.IconAlternative }}
                accessibilityLabel={strings('networks.about', { name: chainLabel })}
                onPress={onExplain}
              />
            }
          >
            <Input
              testID={ids.CHAIN_INPUT}
              accessibilityLabel={chainLabel}
              autoCapitalize="none"
              autoCorrect={false}
              isDisabled={isStored}
              isError={chainIdFault !== undefined}
              value={form.chainId}
              onChangeText={(text) => onChange({ chainId: text.trim() })}
              endAccessory={
                suggestedChainId ? (
                  <TextButton onPress={() => onChange({ chainId: suggestedChainId })}>
                    {strings('networks.use_chain_id', { chainId: suggestedChainId })}
                  </TextButton>
                ) : null
              }
            />
          </LabeledField>
        </View>
        <View style={isStacked ? undefined : tw('flex-1')}>
          <LabeledField label={symbolLabel}>
            <Input
              testID={ids.NETWORKS_SYMBOL_INPUT}
              accessibilityLabel={symbolLabel}
              autoCapitalize="characters"
              autoCorrect={false}
              value={form.symbol}
              onChangeText={(symbol) => onChange({ symbol })}
            />
          </LabeledField>
        </View>
      </View>
      {chainIdFault ? <HelpText severity="danger">{chainIdFault}</HelpText> : null}
      {warningSymbol && !chainIdFault ? (
        <SymbolWarning {...{ warningSymbol, validatedSymbol }} autoFillSymbolField={(symbol) => onChange({ symbol })} />
      ) : null}
    </View>
  );
}

export function BlockExplorerField({ form, onChange, validation, isStored, onOpenList }: ListFieldProps) {
  const [isTyping, setIsTyping] = useState(false);
  const label = strings('app_settings.network_block_explorer_label');
  const url = defaultExplorerOf(form);
  const error = isTyping ? undefined : validation.explorerFault;

  function changeUrl(text: string): void {
    const blockExplorerUrls = text.trim() ? [text.trim()] : [];
    onChange({ blockExplorerUrls, defaultBlockExplorerUrlIndex: blockExplorerUrls.length > 0 ? 0 : undefined });
  }

  return (
    <LabeledField label={strings('networks.optional', { label })} error={error}>
      {isStored || form.blockExplorerUrls.length > 1 ? (
        <FieldButton
          testID={ids.ICON_BUTTON_BLOCK_EXPLORER}
          label={label}
          value={stripProtocol(url)}
          placeholder={strings('app_settings.add_block_explorer')}
          onPress={onOpenList}
        />
      ) : (
        <Input
          {...URL_INPUT}
          testID={ids.BLOCK_EXPLORER_INPUT}
          accessibilityLabel={label}
          value={url ?? ''}
          isError={error !== undefined}
          onChangeText={changeUrl}
          onFocus={() => setIsTyping(true)}
          onBlur={() => setIsTyping(false)}
          endAccessory={
            url && !validation.explorerFault ? (
              <ListButton testID={ids.ICON_BUTTON_BLOCK_EXPLORER} name={label} onPress={onOpenList} />
            ) : null
          }
        />
      )}
    </LabeledField>
  );
}

function ListButton({ name, ...props }: { name: string; onPress: () => void; testID: string }) {
  return (
    <ButtonIcon
      {...props}
      iconName="ArrowDown"
      size="sm"
      iconProps={{ color: IconColor.IconAlternative }}
      accessibilityLabel={strings('networks.menu_of', { name })}
    />
  );
}

type SymbolWarningProps = {
  warningSymbol: string;
  validatedSymbol: boolean;
  autoFillSymbolField: (symbol: string) => void;
};

function SymbolWarning({ warningSymbol, validatedSymbol, autoFillSymbolField }: SymbolWarningProps) {
  return (
    <>
      <HelpText severity="warning">
        {`${strings('wallet.suggested_token_symbol')} `}
        <Text
          variant={TextVariant.BodySm}
          color={TextColor.InfoDefault}
          accessibilityRole="button"
          onPress={() => autoFillSymbolField(warningSymbol)}
        >
          {warningSymbol}
        </Text>
      </HelpText>
      {validatedSymbol ? (
        <HelpText color={TextColor.TextAlternative}>
          {strings('wallet.chain_list_returned_different_ticker_symbol')}
        </HelpText>
      ) : null}
    </>
  );
}
