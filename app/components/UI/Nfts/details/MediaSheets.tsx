import { type BottomSheetRef, Button, ButtonRow, Text, TextColor, useControlWords } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { NftTestIds } from '../testIds';

/** Asks for permission to load NFT media, which may be on any server. */
export function ShowNftDisplayMediaSheet() {
  return (
    <QuestionSheet
      title={strings('nft_details.show_media_title')}
      description={strings('nft_details.show_media_desc')}
      onConfirm={() => EngineHolder.context.PreferencesController.setDisplayNftMedia(true)}
    />
  );
}

/** Asks for permission to load media from an IPFS gateway. */
export function ShowIpfsSheet() {
  return (
    <QuestionSheet
      title={strings('nft_details.show_ipfs_title')}
      description={strings('nft_details.show_ipfs_desc')}
      onConfirm={() => {
        const { PreferencesController } = EngineHolder.context;
        PreferencesController.setIsIpfsGatewayEnabled(true);
        PreferencesController.setDisplayNftMedia(true);
      }}
    />
  );
}

function QuestionSheet({ title, description, onConfirm }: { title: string; description: string; onConfirm(): void }) {
  const words = useControlWords();
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={title}
      goBack={goBack}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={() => sheet.current?.onCloseBottomSheet()}>
            {words.cancel}
          </Button>
          <Button
            isFullWidth
            onPress={() => sheet.current?.onCloseBottomSheet(onConfirm)}
            testID={NftTestIds.MEDIA_CONFIRM}
          >
            {strings('app_settings.turn_on')}
          </Button>
        </ButtonRow>
      }
    >
      <Text color={TextColor.TextAlternative}>{description}</Text>
    </TitledSheet>
  );
}
