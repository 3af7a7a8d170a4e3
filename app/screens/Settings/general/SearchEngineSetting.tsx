/*
 * Lets the user pick a search engine from the browser's table and stores its name.
 */
import { useDispatch, useSelector } from 'react-redux';
import { setSearchEngine } from '~/actions/settings';
import { strings } from '~/locales/i18n';
import { selectSearchEngine } from '~/selectors/browser';
import { SEARCH_ENGINES } from '~/util/browser';
import { ChoiceSetting } from '../controls/ChoiceSetting';

export function SearchEngineSetting() {
  const dispatch = useDispatch();
  // The keys of SEARCH_ENGINES are both the stored value and the label, so they appear
  // untranslated, and renaming one would leave a name stored earlier without an option.
  return (
    <ChoiceSetting
      title={strings('app_settings.search_engine_title')}
      description={strings('app_settings.search_engine_desc')}
      options={Object.keys(SEARCH_ENGINES).map((name) => ({ value: name, label: name }))}
      value={useSelector(selectSearchEngine)}
      onChange={(name) => dispatch(setSearchEngine(name))}
    />
  );
}
