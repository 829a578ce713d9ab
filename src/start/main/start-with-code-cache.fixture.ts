import { mock } from "node:test";
import { prepareToRunWithCodeCache } from "./run-with-code-cache.ts";

// Runs a script as a start would, and lets the time pass after which its cache is written. It takes a
// process of its own: an engine that has compiled a script before looks into no cache.
const [file = "", cacheDirectory = "", version = ""] = process.argv.slice(2);
mock.timers.enable({ apis: ["setTimeout"] });
console.log(prepareToRunWithCodeCache({ file, cacheDirectory, version })());
mock.timers.tick(10_000);
