import { FontWeight, Icon, IconColor, IconSize, SelectButton, TextColor } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectTokenSortConfig } from '~/selectors/preferencesController';
import { DEFAULT_TOKEN_SORT_CONFIG, NAME_TOKEN_SORT_CONFIG } from '~/util/assets';
import { WalletViewSelectorsIDs } from '../testIds';

/** Shows the list's sort order. There are two, so a press switches to the other. */
export function SortButton({ isDisabled }: { isDisabled?: boolean }) {
  const isByName = useSelector(selectTokenSortConfig).key === 'name';
  const other = isByName ? DEFAULT_TOKEN_SORT_CONFIG : NAME_TOKEN_SORT_CONFIG;
  return (
    <SelectButton
      variant="bare"
      size="sm"
      onPress={() => EngineHolder.context.PreferencesController.setTokenSortConfig(other)}
      isDisabled={isDisabled}
      testID={WalletViewSelectorsIDs.SORT_BUTTON}
      accessibilityHint={strings('wallet.change_order')}
      endAccessory={<Icon name="SwapVertical" size={IconSize.Sm} color={IconColor.IconAlternative} />}
      textProps={{ color: TextColor.TextAlternative, fontWeight: FontWeight.Regular }}
    >
      {isByName ? strings('wallet.sorted_by_name') : strings('wallet.sorted_by_value')}
    </SelectButton>
  );
}
