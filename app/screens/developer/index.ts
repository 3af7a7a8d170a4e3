export { ComponentGallery, type ComponentGalleryProps } from './ComponentGallery';
export { gallerySections } from './gallery/sections';
