/*
 * Draws the three pickers of a Moxel's interface: for given options, for accounts and for assets.
 * Each exported component turns its data into sheet options with a key, a value and a drawn row,
 * and hands them to the shared Selector, which shows the current one and opens an OptionSheet. The
 * choice is not kept in these components. It goes to useMoxelInput under the field's name and
 * form, and comes back from there as the selected key. Accounts and assets come from the Redux
 * store, so the lists follow the wallet's state.
 */
import {
  AvatarToken,
  FontFamily,
  HelpText,
  Icon,
  IconColor,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import type { AccountSelectorState, AssetSelectorState } from '@nembra/moxel-content';
import { formatAccountSelectorStateValue } from '@nembra/moxel-interface-controller';
import {
  type CaipAccountId,
  type CaipAssetType,
  type CaipChainId,
  hasChainIdSupport,
  isSameAddress,
  parseCaipAccountId,
  parseCaipAssetType,
  renderShortAddress,
} from '@nembra/primitives';
import { type ReactNode, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { selectAccountGroupWithInternalAccounts, selectFullAccountGroupNames } from '~/selectors/accountTreeController';
import type { RootState } from '~/store/types';
import { useMoxelInput, useMoxelInterface } from '../MoxelInterfaceProvider';
import { useFieldLabel } from './inputs';
import { MoxelUIAvatar } from './MoxelUIAddress';
import { OptionSheet, type SheetOption } from './OptionSheet';

type SelectorProps<Value> = {
  title: string;
  /**
   * The key identifies an option and the value is what onSelect receives. They are separate
   * because a value may be an object, such as an account with its group.
   */
  options: SheetOption<Value>[];
  selectedKey: string | undefined;
  onSelect: (value: Value) => void;
  disabled?: boolean;
  helpText?: string;
  style?: StyleProp<ViewStyle>;
  compact?: boolean;
};

/** Shows the selected option. A press opens the list of options. */
function Selector<Value>({ disabled, helpText, style, compact, ...sheet }: SelectorProps<Value>) {
  const tw = useTailwind();
  const [isOpen, setIsOpen] = useState(false);
  // Matching goes by key. If no option has the key, for example because a filter removed the
  // stored account, nothing is selected and the placeholder is drawn. An empty list also disables
  // the button, as the sheet would have nothing to offer.
  const selected = sheet.options.find(({ key }) => key === sheet.selectedKey);
  // The sheet is mounted only while it is open, so any state inside it starts afresh on the next
  // press.
  return (
    <View>
      <Touchable
        isDisabled={disabled || sheet.options.length === 0}
        accessibilityHint={sheet.title}
        onPress={() => setIsOpen(true)}
        style={[
          tw('flex-row items-center gap-2 rounded-lg border border-muted', compact ? 'px-2' : 'px-4'),
          { minHeight: 48 },
          disabled && { opacity: 0.5 },
          style,
        ]}
        pressedStyle={tw('bg-muted')}
      >
        <View style={tw('flex-1 py-1')}>
          {selected?.drawn ?? <Text color={TextColor.TextAlternative}>{strings('moxels.choose')}</Text>}
        </View>
        <Icon name="ArrowDown" color={IconColor.IconAlternative} />
      </Touchable>
      {helpText ? (
        <View style={{ marginTop: 4 }}>
          <HelpText>{helpText}</HelpText>
        </View>
      ) : null}
      {isOpen ? <OptionSheet {...sheet} onClose={() => setIsOpen(false)} /> : null}
    </View>
  );
}

export function MoxelUISelector({
  name,
  title,
  disabled,
  form,
  options,
  optionComponents = [],
}: {
  id?: string;
  name: string;
  title?: string;
  disabled?: boolean;
  form?: string;
  options: { value: string; disabled?: boolean }[];
  /**
   * Drawn rows for the options, paired by position: the third component draws the third option.
   * Both lists must have the same order. An option without a component has no drawn content and
   * shows the placeholder when selected.
   */
  optionComponents?: ReactNode[];
}) {
  // The stored value is the option's own string, which also serves as its key. If two options have
  // the same value, the first one is shown as selected.
  const [value, setValue] = useMoxelInput<string>(name, form);
  const { label } = useFieldLabel();
  return (
    <Selector
      title={title ?? label ?? strings('moxels.choose')}
      options={options.map((option, index) => ({ ...option, key: option.value, drawn: optionComponents[index] }))}
      selectedKey={value}
      onSelect={setValue}
      disabled={disabled}
    />
  );
}

export function MoxelUIAccountSelector({
  name,
  form,
  chainIds,
  hideExternalAccounts,
  switchGlobalAccount,
  disabled,
}: {
  id?: string;
  name: string;
  form?: string;
  /**
   * A missing or empty list allows accounts on every chain.
   */
  chainIds?: CaipChainId[];
  /**
   * Keeps just the accounts whose metadata names this Moxel as their owner. An account without
   * such metadata is dropped too.
   */
  hideExternalAccounts?: boolean;
  /**
   * Makes a choice here also change the account group selected in the whole wallet.
   */
  switchGlobalAccount?: boolean;
  disabled?: boolean;
}) {
  const tw = useTailwind();
  const { moxelId } = useMoxelInterface();
  const { label = strings('moxels.choose_account') } = useFieldLabel();
  const [value, setValue] = useMoxelInput<AccountSelectorState>(name, form);
  const groups = useSelector(selectAccountGroupWithInternalAccounts);
  const groupNames = useSelector(selectFullAccountGroupNames);

  // Each account gives one row, so a group with two matching accounts appears twice under the same
  // name, and the short address tells the rows apart. The value carries the group's id along
  // because the select handler needs it to switch the wallet's group.
  const options = groups.flatMap((group) =>
    group.accounts
      .filter(({ scopes }) => !chainIds?.length || hasChainIdSupport(scopes, chainIds))
      .filter(({ metadata }) => !hideExternalAccounts || metadata.moxel?.id === moxelId)
      .map((account) => ({
        key: account.id,
        value: { account, groupId: group.id },
        drawn: (
          <View style={tw('flex-row items-center gap-3')}>
            <MoxelUIAvatar address={account.address} />
            <View style={tw('shrink')}>
              <Text numberOfLines={1}>{groupNames.get(group.id) ?? group.metadata.name}</Text>
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} fontFamily={FontFamily.Mono}>
                {renderShortAddress(account.address)}
              </Text>
            </View>
          </View>
        ),
      })),
  );
  return (
    <Selector
      title={label}
      options={options}
      selectedKey={value?.accountId}
      disabled={disabled}
      onSelect={({ account, groupId }) => {
        // The wallet selects whole groups, hence the group's id and not the account's.
        if (switchGlobalAccount) Engine.context.AccountTreeController.setSelectedAccountGroup(groupId);
        // The field stores the formatted state and not the account object. Its accountId has to
        // equal the account's id, since that is the key by which the selected row is found again.
        setValue(formatAccountSelectorStateValue(account, chainIds));
      }}
    />
  );
}

/**
 * The asset id doubles as the option's key. The icon serves for drawing and is left out of the
 * stored value.
 */
type AssetSelectorData = { asset: CaipAssetType; name: string; symbol: string; icon?: string };

/** Assets of the account that the first address belongs to, on the requested chains. */
export function useMoxelAssetSelectorData(addresses: CaipAccountId[], chainIds?: CaipChainId[]): AssetSelectorData[] {
  const accounts = useSelector(selectInternalAccounts);
  const assets = useSelector((state: RootState) => state.engine.backgroundState.MultichainAssetsController);
  // Splits each id into chain and address: eip155:1:0xabc gives the chain eip155:1 and the address
  // 0xabc.
  const own = addresses.map((accountId) => parseCaipAccountId(accountId));
  // The later addresses add nothing but their chains. With an empty list own[0] is undefined, no
  // account matches, and the result is empty.
  const account = accounts.find(({ address }) => own[0] && isSameAddress(address, own[0].address));
  // The chains of the addresses, narrowed to chainIds if that list has entries. Addresses on
  // eip155:1 and eip155:137 with chainIds of eip155:137 leave just eip155:137.
  const wanted = own.map(({ chainId }) => chainId).filter((id) => !chainIds?.length || chainIds.includes(id));
  // Falls back to an empty list if no account matches, the controller has no state yet, or the
  // account has no entry in it.
  const held = (account && assets?.accountsAssets[account.id]) ?? [];
  return held.flatMap((asset) => {
    const metadata = assets?.assetsMetadata[asset];
    // An asset without metadata has no name or symbol to draw, so it is skipped, as is one on a
    // chain that was not asked for.
    if (!metadata || !wanted.includes(parseCaipAssetType(asset).chainId)) return [];
    return [{ asset, name: metadata.name, symbol: metadata.symbol, icon: metadata.iconUrl }];
  });
}

export function MoxelUIAssetSelector({
  addresses,
  chainIds,
  name,
  form,
  ...selector
}: {
  addresses: CaipAccountId[];
  chainIds?: CaipChainId[];
  name: string;
  form?: string;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  compact?: boolean;
}) {
  const tw = useTailwind();
  const assets = useMoxelAssetSelectorData(addresses, chainIds);
  const [value, setValue] = useMoxelInput<AssetSelectorState>(name, form);
  const { label = strings('moxels.choose_asset') } = useFieldLabel();
  // The remaining props, such as disabled and style, pass to Selector unchanged. Taking the icon
  // out of each asset leaves asset, name and symbol as the value that the field stores.
  return (
    <Selector
      {...selector}
      title={label}
      selectedKey={value?.asset}
      onSelect={(asset) => setValue(asset)}
      options={assets.map(({ icon, ...asset }) => ({
        key: asset.asset,
        value: asset,
        disabled: false,
        drawn: (
          <View style={tw('flex-row items-center gap-3')}>
            <AvatarToken name={asset.symbol} src={icon ? { uri: icon } : undefined} size="sm" />
            <View style={tw('shrink')}>
              <Text numberOfLines={1}>{asset.name}</Text>
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {asset.symbol}
              </Text>
            </View>
          </View>
        ),
      }))}
    />
  );
}
