// Written by tools/write-preinstalled-moxels.ts.
// biome-ignore-all format: in one piece
// biome-ignore-all lint: a bundle
export const moxelId = "npm:@nembra/message-signing-moxel";
export const manifest = {"version":"1.0.0","proposedName":"Message signing","description":"Signs the wallet's own texts with a key that belongs to no account.","source":{"shasum":"Jwy0THOez+2bgNgDFIbWdSeNTFcj9iN+8dx1zlEd7Yc=","main":"dist/index.js"},"initialPermissions":{"endowment:rpc":{"allowedOrigins":["nembra"]},"moxel_getEntropy":{}},"platformVersion":"1.0.0"};
