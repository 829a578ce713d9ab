import { mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { parseArgs } from "node:util";
import { startStandIn } from "../cluster/stand-in/start-stand-in.ts";
import { openApplication } from "../open-application.ts";
import { startRegistry } from "../registry/start-registry.ts";
import { takePicturesOfSubjects } from "./subjects.ts";
import { views } from "./views.ts";

// Saves a picture of every view in `pictures/`, for looking at them as a designer would. A word lets it save
// only those with that in their names: `npm run pictures -- menu`.

const folder = "pictures";
const sizes = { wide: { width: 1600, height: 1000 }, narrow: { width: 1024, height: 700 } };
const {
  positionals: [word = ""],
} = parseArgs({ allowPositionals: true });

const cluster = await startStandIn({ population: {} });
const registry = await startRegistry();

const takePictures = async (theme: string, size: keyof typeof sizes) => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  await mkdir(join(home, "user-data"));
  await writeFile(
    join(home, "user-data", "ostrel-user-store.json"),
    JSON.stringify({
      preferences: { colorTheme: { matchSystemTheme: false, ostrelThemeId: `ostrel-${theme}` } },
    }),
  );
  const application = await openApplication({
    home,
    kubeconfig: cluster.kubeconfig,
    environment: registry.environment,
  });
  const { page } = application;
  page.setDefaultTimeout(10_000);
  await page.setViewportSize(sizes[size]);

  for (const [name, show] of Object.entries(views)) {
    try {
      await show(page);
      await page.mouse.move(sizes[size].width / 2, sizes[size].height - 1);
      // What moves in comes to rest.
      await page.waitForTimeout(600);

      if (name.includes(word)) {
        await page.screenshot({ path: join(folder, `${name}, ${theme}, ${size}.png`) });
      }
    } catch (error) {
      console.error(`No picture of "${name}": ${error}`);
      process.exitCode = 1;
    }

    await page.keyboard.press("Escape");
  }

  await application.close();
  await rm(home, { recursive: true, force: true, maxRetries: 5 });
};

await rm(folder, { recursive: true, force: true });
await mkdir(folder);
await Promise.all(
  ["dark", "light"].flatMap((theme) => [
    takePictures(theme, "wide"),
    takePictures(theme, "narrow"),
  ]),
);
await takePicturesOfSubjects(join(folder, "release notes"), registry.environment);
await Promise.all([cluster.stop(), registry.stop()]);
console.log(`The pictures lie in ${folder}/`);
process.exit();
