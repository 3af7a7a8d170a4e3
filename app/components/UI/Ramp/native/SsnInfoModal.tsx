import { Text, TextColor } from '@nembra/design-system';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';

export const SsnInfoModal = ({ onClose }: { onClose(): void }) => (
  <TitledSheet title={strings('deposit.basic_info.ssn_why')} onClose={onClose}>
    <Text color={TextColor.TextAlternative}>{strings('deposit.basic_info.ssn_description')}</Text>
  </TitledSheet>
);
