/*
 * Parses the index file named by `workerData` and posts the resulting map.
 */
import { readFileSync } from "node:fs";
import { parentPort, workerData } from "node:worker_threads";
import { parseIndex } from "./parse-index.ts";

parentPort?.postMessage(parseIndex(readFileSync(workerData, "utf8")));
