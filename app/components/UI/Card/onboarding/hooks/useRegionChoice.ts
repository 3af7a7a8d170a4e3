import { useNavigation } from '@react-navigation/native';
import { navigateWithDetails } from '~/util/navigation/navUtils';
import { createRegionSelectorModalNavigationDetails, setOnValueChange } from '../RegionSelectorModal';
import type { Region } from '../rules/regions';

type RegionChoice = {
  regions: readonly Region[];
  selectedKey: string | undefined;
  renderAreaCode?: boolean;
  onChoose(region: Region): void;
};

/** Gives what opens the list of countries. */
export function useRegionChoice({ regions, selectedKey, renderAreaCode = false, onChoose }: RegionChoice): () => void {
  const navigation = useNavigation();
  return () => {
    setOnValueChange(onChoose);
    const details = createRegionSelectorModalNavigationDetails({
      regions,
      renderAreaCode,
      selectedRegionKey: selectedKey,
    });
    navigateWithDetails(navigation, details);
  };
}
