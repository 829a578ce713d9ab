import * as fs from "node:fs";
import { join } from "node:path";
import { writeAtomically } from "./write-atomically.ts";

// Writes growing numbers to some files at once, and tells of each that is written, until somebody kills it.

const [folder = "", first] = process.argv.slice(2);
const filling = "x".repeat(100_000);

const writeForever = async (name: string) => {
  for (let number = Number(first); ; number += 1) {
    await writeAtomically(fs, join(folder, name), JSON.stringify({ number, filling }));
    fs.writeSync(1, `${name} ${number}\n`);
  }
};

await Promise.all(["a", "b", "c", "d"].map(writeForever));
