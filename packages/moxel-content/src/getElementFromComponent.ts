/*
 * Turns a tree of the older format into the elements of the newer one. The total text length is
 * checked first, over the whole tree, and only then does `toElement` walk it and parse the texts.
 * Nesting is not limited here, as `ComponentStruct` does that. Optional properties that are
 * undefined are left out of the elements altogether.
 */
import {
  Address,
  Box,
  Button,
  Copyable,
  Divider,
  Field,
  Form,
  Heading,
  Image,
  Input,
  type MoxelElement,
  Row,
  Spinner,
  Text,
} from '@nembra/moxel-sdk';
import { assert } from '@nembra/moxel-utils';
import { withoutUndefined } from '@nembra/primitives';
import { type Component, NodeType } from './components';
import { getTextChildren } from './getTextChildren';
import { CONTENT_MESSAGES } from './messages';

/** The limit for texts with Markdown, which is slow to parse. */
const MAX_TEXT_LENGTH = 50_000;

/** Converts a component of the older format to an element that looks the same. */
export function getElementFromComponent(component: Component): MoxelElement {
  // The limit holds for the sum, so two texts of 30,000 characters fail together though each would
  // pass alone. Exactly 50,000 is still accepted.
  assert(getTotalTextLength(component) <= MAX_TEXT_LENGTH, CONTENT_MESSAGES.textTooLong);
  return toElement(component);
}

/** Counts only texts with Markdown. */
export function getTotalTextLength(component: Component): number {
  if (component.type === NodeType.Panel) {
    return component.children.reduce((length, child) => length + getTotalTextLength(child), 0);
  }
  // A row can hold a text, which would escape the limit if only panels were followed.
  if (component.type === NodeType.Row) return getTotalTextLength(component.value);
  // Other kinds count as 0, because `toElement` does not pass their strings to `getTextChildren`.
  return component.type === NodeType.Text ? component.value.length : 0;
}

function toElement(component: Component): MoxelElement {
  switch (component.type) {
    case NodeType.Address:
      return Address({ address: component.value });
    case NodeType.Button:
      return Button({
        children: component.value,
        ...withoutUndefined({ name: component.name, variant: component.variant, type: component.buttonType }),
      });
    case NodeType.Copyable:
      return Copyable({ value: component.value, ...withoutUndefined({ sensitive: component.sensitive }) });
    case NodeType.Divider:
      return Divider({});
    case NodeType.Form:
      return Form({ name: component.name, children: component.children.map(toElement) });
    case NodeType.Heading:
      return Heading({ children: component.value });
    case NodeType.Image:
      return Image({ src: component.value });
    case NodeType.Input: {
      const { name, inputType, value, placeholder, label, error } = component;
      const input = Input({ name, ...withoutUndefined({ type: inputType, value, placeholder }) });
      // The older input carries its own label and error, which go to a field around the new input.
      return Field({ children: input, ...withoutUndefined({ label, error }) });
    }
    case NodeType.Panel:
      return Box({ children: component.children.map(toElement) });
    case NodeType.Row:
      return Row({
        label: component.label,
        children: toElement(component.value),
        ...withoutUndefined({ variant: component.variant }),
      });
    case NodeType.Spinner:
      return Spinner({});
    case NodeType.Text:
      return Text({ children: getTextChildren(component.value) });
    default:
      // The cases above cover every kind of the type, so only a value that was not validated gets
      // here.
      throw new Error(CONTENT_MESSAGES.kindUnknown((component as { type: unknown }).type));
  }
}
