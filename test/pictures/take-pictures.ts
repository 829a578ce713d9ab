import { mkdir, rm } from "node:fs/promises";
import { join } from "node:path";
import { parseArgs } from "node:util";
import { startRegistry } from "../registry/start-registry.ts";
import { takePicturesOfSubjects } from "./subjects.ts";
import { visitViews } from "./visit-views.ts";

// Saves a picture of every view in `pictures/`, for looking at them as a designer would. A word lets it save
// only those with that in their names: `npm run pictures -- menu`.

const folder = "pictures";
const {
  positionals: [word = ""],
} = parseArgs({ allowPositionals: true });

await rm(folder, { recursive: true, force: true });
await mkdir(folder);
await visitViews(
  [
    { width: 1440, height: 900 },
    { width: 900, height: 600 },
  ],
  async ({ page, name, theme, size }) => {
    if (name.includes(word)) {
      await page.screenshot({ path: join(folder, `${name}, ${theme}, ${size.width}.png`) });
    }
  },
);

const registry = await startRegistry();
await takePicturesOfSubjects(join(folder, "release notes"), registry.environment);
await registry.stop();
console.log(`The pictures lie in ${folder}/`);
process.exit();
