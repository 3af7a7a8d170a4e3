import { useNavigation } from '@react-navigation/native';
import { ComponentGallery } from './ComponentGallery';
import { SharedSheetSection } from './gallery/SharedSheetSection';
import { gallerySections } from './gallery/sections';

const SECTIONS = [...gallerySections, { name: 'Shared sheets', Section: SharedSheetSection }];

/** The component gallery inside the app, where it can also open separate screens. */
export function GalleryScreen() {
  const { goBack } = useNavigation();
  return <ComponentGallery sections={SECTIONS} onBack={goBack} />;
}
