export {
  HEADERBASE_TEST_ID,
  HEADERBASE_TITLE_TEST_ID,
  HEADERBASE_VARIANT_TEXT_VARIANTS,
  HeaderBase,
} from './HeaderBase';
export { type HeaderBaseProps, HeaderBaseVariant } from './types';
