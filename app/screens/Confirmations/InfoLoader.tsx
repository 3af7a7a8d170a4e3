/*
 * Draws a placeholder while a confirmation is not ready. A loader with an entry in the table gets
 * its own skeleton; the others share a plain screen.
 */
import { Screen, Spinner, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { openTable } from '~/util/tables';
import { GasFeesDetailsRowSkeleton } from './fees/NetworkFeeDetailsRow';
import { FooterSkeleton } from './footer/FooterSkeleton';
import { HeroRowSkeleton } from './hero/HeroRow';
import { FromToRowSkeleton } from './rows/FromToRow';
import type { ConfirmationLoaderProps } from './tables';
import { ConfirmationSelectorsIDs } from './testIds';
import { ConfirmationLoader } from './types';

/**
 * A kind of confirmation gains its own skeleton through an entry here. Its component receives
 * onBack and has to offer the way out itself.
 */
const loaders = openTable('confirm', 'loaders', { [ConfirmationLoader.Transfer]: () => TransferLoader });

export function InfoLoader({ loader, onBack }: { loader?: ConfirmationLoader; onBack?: () => void }) {
  const tw = useTailwind();
  const Loader = loaders.find(loader);
  if (Loader) return <Loader onBack={onBack} />;
  // A loader without an entry gets a spinner. With no loader at all the screen stays empty, though
  // it can still be closed if onBack is given.
  return (
    <Screen onClose={onBack} testID={ConfirmationSelectorsIDs.LOADER}>
      <View style={tw('flex-1 items-center justify-center')}>{loader ? <Spinner /> : null}</View>
    </Screen>
  );
}

function TransferLoader({ onBack }: ConfirmationLoaderProps) {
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
