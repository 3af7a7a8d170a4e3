export { ComponentGallery, type ComponentGalleryProps } from './ComponentGallery';
export { DeveloperButton } from './confirmations/DeveloperButton';
export { gallerySections } from './gallery/sections';
