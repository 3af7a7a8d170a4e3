/** Validates and converts the interfaces that Moxels show. */

export {
  ButtonType,
  ButtonVariant,
  type Component,
  ComponentStruct,
  InputType,
  NodeType,
  RowVariant,
} from './components';
export {
  type AccountSelectorState,
  type AssetSelectorState,
  ComponentOrElementStruct,
  type FormState,
  FormStateStruct,
  type InputState,
  type InterfaceContext,
  InterfaceContextStruct,
  type InterfaceState,
  InterfaceStateStruct,
  RootElementStruct,
  StateStruct,
} from './contentStructs';
export { getElementFromComponent, getTotalTextLength } from './getElementFromComponent';
export { getTextChildren } from './getTextChildren';
export { type NembraLink, parseNembraUrl } from './parseNembraUrl';
export { serialiseElements } from './serialiseElements';
export { type ContentHooks, isOfKind, validateElements, validateLink } from './validateElements';
export { walkElements } from './walkElements';
