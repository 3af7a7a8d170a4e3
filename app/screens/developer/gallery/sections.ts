/*
 * Collects the gallery's sections into one ordered list of names and components. Components are
 * stored as references and not as elements, so listing a section doesn't render it. Importing this
 * module does load every section's module, though, along with the sample data they build at the
 * top level. Two kinds of entry exist, and whoever reads the list has to tell them apart before
 * rendering.
 */
import type { ComponentType } from 'react';
import { AlarmSection } from './AlarmSection';
import { AmountSection } from './AmountSection';
import { AvatarSection } from './AvatarSection';
import { BannerSection } from './BannerSection';
import { BottomSheetSection } from './BottomSheetSection';
import { ButtonSection } from './ButtonSection';
import { ColorSection } from './ColorSection';
import { DialogSection } from './DialogSection';
import { FieldSection } from './FieldSection';
import { FigureSection } from './FigureSection';
import { HeaderSection } from './HeaderSection';
import { IconSection } from './IconSection';
import { LibraryControlSection } from './LibraryControlSection';
import { LibraryDisplaySection } from './LibraryDisplaySection';
import { LibraryRowSection } from './LibraryRowSection';
import { ListSection } from './ListSection';
import { LogoSection } from './LogoSection';
import { RowSection } from './RowSection';
import { RulerSection } from './RulerSection';
import { ScreenSection } from './ScreenSection';
import { ScrollingTitleSection } from './ScrollingTitleSection';
import { SkeletonSection } from './SkeletonSection';
import { TabSection } from './TabSection';
import { TextSection } from './TextSection';
import { ToastSection } from './ToastSection';

/**
 * The property that is present tells the kind: test for 'Section' in the entry or for 'Whole' in
 * it, and TypeScript narrows the type to match. A Section is rendered without props, inside a page
 * that someone else provides. A Whole has to be given onBack, or its header would have no way out.
 * Give an entry one of the two, not both.
 */
export type GallerySection =
  | { name: string; Section: ComponentType }
  /** A section that fills the whole screen and handles Back itself. */
  | { name: string; Whole: ComponentType<{ onBack: () => void }> };

/** To add a section, add an entry here. */
export const gallerySections: readonly GallerySection[] = [
  { name: 'Colours', Section: ColorSection },
  { name: 'Text', Section: TextSection },
  { name: 'Figure', Section: FigureSection },
  { name: 'Amount and keypad', Section: AmountSection },
  { name: 'Icons', Section: IconSection },
  { name: 'Buttons', Section: ButtonSection },
  { name: 'Rows', Section: RowSection },
  { name: 'Avatars and badges', Section: AvatarSection },
  { name: 'Fields and controls', Section: FieldSection },
  { name: 'Banners and tags', Section: BannerSection },
  { name: 'Headers and titles', Section: HeaderSection },
  { name: 'Rulers', Section: RulerSection },
  { name: 'Loading', Section: SkeletonSection },
  { name: 'Toasts', Section: ToastSection },
  { name: 'Tabs', Section: TabSection },
  { name: 'Library controls', Section: LibraryControlSection },
  { name: 'Library displays', Section: LibraryDisplaySection },
  { name: 'Library rows', Section: LibraryRowSection },
  { name: 'Marks', Section: LogoSection },
  { name: 'Screen', Whole: ScreenSection },
  { name: 'Screen in alarm', Whole: AlarmSection },
  { name: 'Scrolling title', Whole: ScrollingTitleSection },
  { name: 'Long list', Whole: ListSection },
  { name: 'Bottom sheet', Whole: BottomSheetSection },
  { name: 'Dialog', Whole: DialogSection },
];
