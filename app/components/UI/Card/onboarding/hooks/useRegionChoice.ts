import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { navigateWithDetails } from '~/util/navigation/navUtils';
import { createRegionSelectorModalNavigationDetails, setOnValueChange } from '../RegionSelectorModal';
import type { Region } from '../rules/regions';

type RegionChoice = {
  load(): Promise<readonly Region[]>;
  selectedKey: string | undefined;
  renderAreaCode?: boolean;
  onChoose(region: Region): void;
};

/** Returns a function that opens the list of countries once it is loaded. */
export function useRegionChoice({ load, selectedKey, renderAreaCode = false, onChoose }: RegionChoice): () => void {
  const navigation = useNavigation();
  const isOpening = useRef(false);
  return async () => {
    if (isOpening.current) return;
    isOpening.current = true;
    const loaded = await load().finally(() => {
      isOpening.current = false;
    });
    const regions = loaded.filter(({ areaCode }) => areaCode || !renderAreaCode);
    // The user may have left the screen meanwhile.
    if (regions.length === 0 || !navigation.isFocused()) return;
    setOnValueChange(onChoose);
    const details = createRegionSelectorModalNavigationDetails({
      regions,
      renderAreaCode,
      selectedRegionKey: selectedKey,
    });
    navigateWithDetails(navigation, details);
  };
}
