import { Text, TextColor } from '@nembra/design-system';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { buildSettings } from '~/platform/build-settings';
import { links } from '~/platform/links';
import { AppLogger } from '~/util/logger';

/** Explains chain ids, and where to look one up. */
export function ChainIdInfoModal({ onClose }: { onClose: () => void }) {
  return (
    <TitledSheet title={strings('app_settings.network_chain_id_label')} onClose={onClose}>
      <Text color={TextColor.TextAlternative}>
        {`${strings('networks.chain_id_description')} `}
        <Text accessibilityRole="link" color={TextColor.PrimaryDefault} onPress={openChainList}>
          {strings('networks.open_chain_list')}
        </Text>
      </Text>
    </TitledSheet>
  );
}

function openChainList(): void {
  links.open(buildSettings.chainListUrl).catch((error) => AppLogger.error(error, 'The chain list could not be opened'));
}
