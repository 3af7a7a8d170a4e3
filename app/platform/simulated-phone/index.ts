import type { DiskFolder, SimulatedPhone } from './types';

export type { PhoneSettings, ShownPush } from './types';

// A real phone simulates nothing: these exist in the browser form alone.
export declare const simulatedPhone: SimulatedPhone;
export declare function diskFolder(name: string): DiskFolder;
