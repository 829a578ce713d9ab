import { parseArgs } from "node:util";

// The stand-in platform in a process of its own, whose clock can go wrong:
// `node test/platform/run-platform.ts --clock 3600 --lifetime 20`. It prints what the application needs to find it.

const { values } = parseArgs({
  options: {
    clock: { type: "string", default: "0" },
    lifetime: { type: "string", default: "300" },
    port: { type: "string", default: "0" },
  },
});
const { now } = Date;
Date.now = () => now() + Number(values.clock) * 1_000;

const { startPlatform } = await import("./start-platform.ts");
const platform = await startPlatform({ port: Number(values.port) });
platform.identity.lifetime = Number(values.lifetime);
console.log(JSON.stringify(platform.environment));
