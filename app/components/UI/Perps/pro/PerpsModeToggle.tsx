import { SegmentedControl, useIsTextEnlarged } from '@nembra/design-system';
import { PerpsMode } from '@nembra/perps-controller';
import { strings } from '~/locales/i18n';
import { playSelection } from '~/util/haptics';
import { PerpsProMarketViewSelectorsIDs as ids } from '../testIds';
import { usePerpsMode } from './usePerpsMode';

/** Switches between the simple and the pro view. */
export function PerpsModeToggle() {
  const { mode, setMode } = usePerpsMode();
  const isEnlarged = useIsTextEnlarged();
  return (
    <SegmentedControl
      size="sm"
      accessibilityLabel={strings('perps.pro.mode')}
      options={[
        { value: PerpsMode.Lite, label: strings('perps.pro.lite'), testID: `${ids.MODE}lite` },
        { value: PerpsMode.Pro, label: strings('perps.pro.pro'), testID: `${ids.MODE}pro` },
      ]}
      value={mode}
      onChange={(next) => {
        void playSelection();
        setMode(next);
      }}
      twClassName={isEnlarged ? 'w-32' : 'w-24'}
    />
  );
}
