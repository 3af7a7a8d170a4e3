/*
 * Fills the standard header with a back button and a search button, and passes children through as
 * its content.
 */
import { ButtonIcon, HeaderStandard } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { strings } from '~/locales/i18n';

type PredictHeaderProps = {
  onBack: () => void;
  onSearch: () => void;
  /**
   * Required, so each screen names its own buttons, while testID marks the header as a whole.
   */
  testIDs: { BACK_BUTTON: string; SEARCH_BUTTON: string };
  testID?: string;
  /** Shown between the two buttons. */
  children?: ReactNode;
};

/** A header with a back button and a search button. */
export function PredictHeader({ onBack, onSearch, testIDs, testID, children }: PredictHeaderProps) {
  // The search button shows only an icon, so the search placeholder serves as its label.
  return (
    <HeaderStandard
      onBack={onBack}
      backButtonProps={{ testID: testIDs.BACK_BUTTON }}
      endAccessory={
        <ButtonIcon
          iconName="Search"
          accessibilityLabel={strings('predict.search.placeholder')}
          onPress={onSearch}
          testID={testIDs.SEARCH_BUTTON}
        />
      }
      testID={testID}
    >
      {children}
    </HeaderStandard>
  );
}
