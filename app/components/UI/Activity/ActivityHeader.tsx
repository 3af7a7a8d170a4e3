import { Box, ButtonIcon, HeaderSearch } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { SelectedAccountButton } from '~/screens/Accounts';
import { ActivityScreenSelectorsIDs } from './testIds';

type ActivityHeaderProps = {
  /** The search text; undefined while the search is closed. */
  search?: string;
  /** Undefined if the list cannot be searched. */
  onSearch?(search: string | undefined): void;
};

/** The selected account, or the search field while a search is open. */
export function ActivityHeader({ search, onSearch }: ActivityHeaderProps) {
  if (search !== undefined && onSearch) {
    return (
      <HeaderSearch
        variant="inline"
        twClassName="min-h-14"
        testID={ActivityScreenSelectorsIDs.HEADER}
        value={search}
        onChangeText={onSearch}
        onCancel={() => onSearch(undefined)}
        placeholder={strings('activity.search_placeholder')}
        inputProps={{ autoFocus: true, testID: ActivityScreenSelectorsIDs.SEARCH_INPUT }}
      />
    );
  }
  return (
    <Box twClassName="min-h-14 flex-row items-center gap-3 px-6" testID={ActivityScreenSelectorsIDs.HEADER}>
      <Box twClassName="flex-1 flex-row">
        <SelectedAccountButton />
      </Box>
      {onSearch ? (
        <ButtonIcon
          iconName="Search"
          twClassName="-mr-1"
          accessibilityLabel={strings('activity.search')}
          testID={ActivityScreenSelectorsIDs.SEARCH_BUTTON}
          onPress={() => onSearch('')}
        />
      ) : null}
    </Box>
  );
}
