import { Input } from '@nembra/design-system';
import { useState } from 'react';
import { LabeledField } from '~/component-library/components/Form/LabeledField';
import { strings } from '~/locales/i18n';
import { NetworkDetailsViewSelectorsIDs as ids } from '../testIds';
import { findExplorerUrlFault } from './fieldRules';
import { URL_INPUT } from './NetworkFields';
import { appendBlockExplorerItemToFormState, withoutExplorer } from './networkForm';
import { UrlListSheet, type UrlRow, type UrlSheetProps } from './UrlListSheet';

export function BlockExplorerModals({ form, ...props }: UrlSheetProps) {
  const [url, setUrl] = useState('');
  const label = strings('app_settings.network_block_explorer_label');
  const rows = form.blockExplorerUrls.map((listed, index): UrlRow => {
    const isSelected = index === form.defaultBlockExplorerUrlIndex;
    return {
      url: listed,
      title: listed,
      isSelected,
      selected: { ...form, defaultBlockExplorerUrlIndex: index },
      deleted: isSelected ? undefined : withoutExplorer(form, index),
    };
  });

  return (
    <UrlListSheet
      {...props}
      testIDs={{ add: ids.ADD_BLOCK_EXPLORER, error: ids.BLOCK_EXPLORER_SHEET_SUBMIT_ERROR }}
      title={label}
      addLabel={strings('app_settings.add_block_explorer')}
      failureText={strings('app_settings.url_sheet_network_update_failed')}
      rows={rows}
      canSubmit={url !== ''}
      checkNewEntry={async () =>
        findExplorerUrlFault(url, form.blockExplorerUrls) ?? appendBlockExplorerItemToFormState(form, url)
      }
      onAdded={() => setUrl('')}
    >
      <LabeledField label={label}>
        <Input
          {...URL_INPUT}
          testID={ids.BLOCK_EXPLORER_INPUT}
          accessibilityLabel={label}
          value={url}
          onChangeText={(text) => setUrl(text.trim())}
        />
      </LabeledField>
    </UrlListSheet>
  );
}
