import { copyFile } from "node:fs/promises";
import { join } from "node:path";
import { build } from "esbuild";

/** Puts a page made for tests, and that of questions, into a folder. */
export const buildTestPages = async (folder: string) => {
  await build({
    entryPoints: { page: "test/pages/page.ts", message: "src/start/page/message-page.ts" },
    outdir: join(folder, "build"),
    bundle: true,
    format: "esm",
    platform: "browser",
  });
  await copyFile("static/message.html", join(folder, "message.html"));
  await copyFile("test/pages/index.html", join(folder, "index.html"));
};
