import { Screen, Spinner, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { GasFeesDetailsRowSkeleton } from './fees/NetworkFeeDetailsRow';
import { FooterSkeleton } from './footer/FooterSkeleton';
import { HeroRowSkeleton } from './hero/HeroRow';
import { FromToRowSkeleton } from './rows/FromToRow';
import { ConfirmationSelectorsIDs } from './testIds';
import { ConfirmationLoader } from './types';

/** Stands there while the request is being prepared. */
export function InfoLoader({ loader, onBack }: { loader?: ConfirmationLoader; onBack?: () => void }) {
  const tw = useTailwind();
  if (loader === ConfirmationLoader.Transfer) {
    return (
      <Screen
        title={strings('confirm.title.transfer')}
        onClose={onBack}
        footer={<FooterSkeleton />}
        testID={ConfirmationSelectorsIDs.LOADER}
      >
        <HeroRowSkeleton />
        <FromToRowSkeleton />
        <GasFeesDetailsRowSkeleton />
      </Screen>
    );
  }
  return (
    <Screen onClose={onBack} testID={ConfirmationSelectorsIDs.LOADER}>
      <View style={tw('flex-1 items-center justify-center')}>{loader ? <Spinner /> : null}</View>
    </Screen>
  );
}
