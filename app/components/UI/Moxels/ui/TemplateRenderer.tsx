/*
 * Turns a template, a tree of plain nodes that name their components by string, into React
 * elements. TemplateRenderer starts at the root; draw looks up each name in a fixed table and
 * calls itself for the nodes nested in children and in props. An error on the way is thrown while
 * rendering, so the boundary in MoxelUIRenderer catches it.
 */
import { Box, Skeleton, Text } from '@nembra/design-system';
import { type ComponentType, createElement, type ReactNode } from 'react';
import { ScrollView } from 'react-native-gesture-handler';
import {
  MoxelUIAddressInput,
  MoxelUICheckbox,
  MoxelUIDropdown,
  MoxelUIField,
  MoxelUIInput,
  MoxelUIRadioGroup,
} from './components/inputs';
import { MoxelUIAddress, MoxelUIAvatar } from './components/MoxelUIAddress';
import { MoxelUIButton, MoxelUIFooter, MoxelUIFooterButton } from './components/MoxelUIButton';
import { MoxelUICopyable } from './components/MoxelUICopyable';
import { MoxelUIDateTimePicker } from './components/MoxelUIDateTimePicker';
import { MoxelUIImage } from './components/MoxelUIImage';
import { MoxelUILink } from './components/MoxelUILink';
import { MoxelUIAccountSelector, MoxelUIAssetSelector, MoxelUISelector } from './components/selectors';
import {
  ConfirmInfoRowValueDouble,
  MoxelUIBanner,
  MoxelUICard,
  MoxelUICollapsibleSection,
  MoxelUIDivider,
  MoxelUIIcon,
  MoxelUIInfoRow,
  MoxelUISpinner,
  MoxelUITooltip,
} from './components/shown';
import type { TemplateNode } from './template';

/** The only components that a template can use. */
const COMPONENTS = {
  Box,
  ScrollView,
  Skeleton,
  Text,
  ConfirmInfoRowValueDouble,
  MoxelUIAccountSelector,
  MoxelUIAddress,
  MoxelUIAddressInput,
  MoxelUIAssetSelector,
  MoxelUIAvatar,
  MoxelUIBanner,
  MoxelUIButton,
  MoxelUICard,
  MoxelUICheckbox,
  MoxelUICollapsibleSection,
  MoxelUICopyable,
  MoxelUIDateTimePicker,
  MoxelUIDivider,
  MoxelUIDropdown,
  MoxelUIField,
  MoxelUIFooter,
  MoxelUIFooterButton,
  MoxelUIIcon,
  MoxelUIImage,
  MoxelUIInfoRow,
  MoxelUIInput,
  MoxelUILink,
  MoxelUIRadioGroup,
  MoxelUISelector,
  MoxelUISpinner,
  MoxelUITooltip,
};

export function TemplateRenderer({ template }: { template: TemplateNode }): ReactNode {
  return draw(template);
}

function draw({ element, props, children, propComponents = {}, key }: TemplateNode): ReactNode {
  const Component = COMPONENTS[element as keyof typeof COMPONENTS] as ComponentType<object> | undefined;
  // Throwing gives up the whole template instead of showing it with a part silently left out.
  if (!Component) throw new Error(`A template names "${element}", which nothing draws`);
  // Some props take elements, not data. Their nodes are drawn here, one by one if the prop holds a
  // list.
  const drawnProps = Object.fromEntries(
    Object.entries(propComponents).map(([name, node]) => [name, Array.isArray(node) ? node.map(draw) : draw(node)]),
  );
  // Accepts no child, a single child or a list; the string "Hi" becomes ["Hi"] and stays text.
  const drawnChildren = [children ?? []].flat().map((child) => (typeof child === 'string' ? child : draw(child)));
  // Drawn props come last, so they replace plain props of the same name. Children are spread as
  // separate arguments because React expects keys within an array.
  return createElement(Component, { key, ...props, ...drawnProps }, ...drawnChildren);
}
