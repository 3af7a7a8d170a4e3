import type * as v from 'valibot';
import type { ELEMENT_PROPS, ElementKind } from './elementKinds';

/** An element of a Moxel's interface, in the format that is sent and stored. */
export type MoxelElement<Kind extends ElementKind = ElementKind> = {
  type: Kind;
  props: ElementProps<Kind>;
  key?: string | null;
};

/** Arrays can be nested. Null and booleans are not drawn, so that `condition && element` works. */
export type MoxelNode = MoxelElement | string | boolean | null | undefined | readonly MoxelNode[];

type OwnProps<Kind extends ElementKind> = (typeof ELEMENT_PROPS)[Kind] extends infer Entries extends v.ObjectEntries
  ? v.InferInput<v.ObjectSchema<Entries, undefined>>
  : never;
type HeldProps = { Card: { title: string | MoxelElement }; Tooltip: { content: string | MoxelElement } };
export type ElementProps<Kind extends ElementKind = ElementKind> = Kind extends ElementKind
  ? OwnProps<Kind> & (Kind extends keyof HeldProps ? HeldProps[Kind] : unknown) & { children?: MoxelNode }
  : never;

export function makeElement<Kind extends ElementKind>(
  kind: Kind,
  props: ElementProps<Kind>,
  key: string | null = null,
): MoxelElement<Kind> {
  return { type: kind, props, key };
}

type Constructor<Kind extends ElementKind> = (props: ElementProps<Kind> & { key?: string }) => MoxelElement<Kind>;

const maker =
  <Kind extends ElementKind>(kind: Kind): Constructor<Kind> =>
  ({ key, ...props }) =>
    makeElement(kind, props as unknown as ElementProps<Kind>, key);

export const Box = /* @__PURE__ */ maker('Box');
export const Section = /* @__PURE__ */ maker('Section');
export const CollapsibleSection = /* @__PURE__ */ maker('CollapsibleSection');
export const Container = /* @__PURE__ */ maker('Container');
export const Footer = /* @__PURE__ */ maker('Footer');
export const Text = /* @__PURE__ */ maker('Text');
export const Bold = /* @__PURE__ */ maker('Bold');
export const Italic = /* @__PURE__ */ maker('Italic');
export const Link = /* @__PURE__ */ maker('Link');
export const Heading = /* @__PURE__ */ maker('Heading');
export const Icon = /* @__PURE__ */ maker('Icon');
export const Image = /* @__PURE__ */ maker('Image');
export const Row = /* @__PURE__ */ maker('Row');
export const Value = /* @__PURE__ */ maker('Value');
export const Address = /* @__PURE__ */ maker('Address');
export const Avatar = /* @__PURE__ */ maker('Avatar');
export const Card = /* @__PURE__ */ maker('Card');
export const Banner = /* @__PURE__ */ maker('Banner');
export const Tooltip = /* @__PURE__ */ maker('Tooltip');
export const Copyable = /* @__PURE__ */ maker('Copyable');
export const Divider = /* @__PURE__ */ maker('Divider');
export const Spinner = /* @__PURE__ */ maker('Spinner');
export const Skeleton = /* @__PURE__ */ maker('Skeleton');
export const Form = /* @__PURE__ */ maker('Form');
export const Field = /* @__PURE__ */ maker('Field');
export const Input = /* @__PURE__ */ maker('Input');
export const Button = /* @__PURE__ */ maker('Button');
export const Checkbox = /* @__PURE__ */ maker('Checkbox');
export const Dropdown = /* @__PURE__ */ maker('Dropdown');
export const Option = /* @__PURE__ */ maker('Option');
export const RadioGroup = /* @__PURE__ */ maker('RadioGroup');
export const Radio = /* @__PURE__ */ maker('Radio');
export const Selector = /* @__PURE__ */ maker('Selector');
export const SelectorOption = /* @__PURE__ */ maker('SelectorOption');
export const AccountSelector = /* @__PURE__ */ maker('AccountSelector');
export const AssetSelector = /* @__PURE__ */ maker('AssetSelector');
export const AddressInput = /* @__PURE__ */ maker('AddressInput');
export const DateTimePicker = /* @__PURE__ */ maker('DateTimePicker');
