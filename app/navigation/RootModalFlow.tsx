import { createStack } from '~/util/navigation/createStack';
import { clearNativeStackNavigatorOptions } from '~/util/navigation/nativeStackOptions';

/** Sheets and small modals that any screen may open, a line for each: they lie over it and leave it in sight. */
export const RootModalFlow = createStack({}, clearNativeStackNavigatorOptions);
