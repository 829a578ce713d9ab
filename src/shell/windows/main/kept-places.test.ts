import { mkdtempDisposable, readdir, utimes } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it } from "vitest";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { substitute } from "#testing/overrides.ts";
import { electronWindowMainFeature } from "./feature.ts";
import { forgetOldPlacesInjectable, writeKeptPlaceInjectable } from "./kept-places.ts";

it("forgets the places of windows that were not open for half a year", async () => {
  await using folder = await mkdtempDisposable(join(tmpdir(), "ostrel-places-"));
  const di = createContainer("main");
  di.permitSideEffects();
  registerFeature(di, fsMainFeature, electronWindowMainFeature);
  substitute(di, directoryForUserDataInjectionToken, Promise.resolve(folder.path));
  const place = {
    bounds: { x: 0, y: 0, width: 800, height: 600 },
    isMaximized: false,
    isFullScreen: false,
  };
  const write = di.inject(writeKeptPlaceInjectable);
  const places = join(folder.path, "windows");

  await write("used", place);
  const [used = ""] = await readdir(places);
  await write("forgotten", place);
  const longAgo = new Date(Date.now() - 181 * 24 * 3_600_000);

  for (const name of await readdir(places)) {
    await utimes(join(places, name), longAgo, longAgo);
  }

  // It was opened and closed again where it had been.
  await write("used", place);
  await di.inject(forgetOldPlacesInjectable).run();

  expect(await readdir(places)).toEqual([used]);
});
