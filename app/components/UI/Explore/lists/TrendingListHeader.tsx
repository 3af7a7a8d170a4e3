/*
 * Switches a list's header between a title with a back button and a search field. It holds no
 * state: `query` selects the mode, and the buttons ask the parent for the other mode through
 * `onChangeQuery`.
 */
import { ButtonIcon, HeaderSearch, HeaderStandard } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import { MAX_QUERY_LENGTH } from '../search/feeds';
import { TrendingViewSelectorsIDs as ids } from '../testIds';

export type TrendingListHeaderProps = {
  title: string;
  /** Undefined while the search is closed. */
  query: string | undefined;
  /**
   * The search button sends an empty string to open the field, and cancelling sends undefined to
   * close it.
   */
  onChangeQuery: (query: string | undefined) => void;
  testID?: string;
  /**
   * An explicit undefined also gets the default, so callers can pass it for the common button.
   */
  backButtonTestID?: string;
};

/** The header of a full list: its title, or the search field. */
export function TrendingListHeader({
  title,
  query,
  onChangeQuery,
  testID,
  backButtonTestID = ids.CLOSE_BUTTON,
}: TrendingListHeaderProps) {
  const { goBack } = useNavigation();
  // The comparison must be with undefined: a truthiness test would close the field once its last
  // character is deleted.
  if (query !== undefined) {
    // The field takes the focus only if it opens blank, so a list that starts with a query such as
    // "btc" doesn't ask for the keyboard.
    return (
      <HeaderSearch
        variant="inline"
        value={query}
        onChangeText={onChangeQuery}
        placeholder={strings('trending.search_hint')}
        onCancel={() => onChangeQuery(undefined)}
        inputProps={{
          autoFocus: query === '',
          maxLength: MAX_QUERY_LENGTH,
          testID: ids.EXPLORE_VIEW_SEARCH_TEXT_INPUT,
        }}
        testID={testID}
      />
    );
  }
  return (
    <HeaderStandard
      title={title}
      onBack={goBack}
      backButtonProps={{ testID: backButtonTestID }}
      endAccessory={
        <ButtonIcon
          iconName="Search"
          accessibilityLabel={strings('trending.search_hint')}
          onPress={() => onChangeQuery('')}
          testID={ids.TRENDING_TOKENS_HEADER_SEARCH_TOGGLE}
        />
      }
      testID={testID}
    />
  );
}
