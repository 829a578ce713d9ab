/*
 * Runs the whole path from a look to the news with a substituted updater whose download fails each
 * time. It checks that a failure found by the timer is told once, while one that the user asked
 * about is told again even if the words are the same.
 */
import { expect, it } from "vitest";
import { substitute } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import { processCheckingForUpdatesInjectionToken } from "./contracts.ts";
import { updatesMainFeature } from "./feature.ts";
import { newsInjectable } from "./staying-current.ts";
import { updaterInjectable } from "./updater.ts";

it("tells by itself only once why a version can't be installed, and whenever the user asks", async () => {
  const di = getMainDiForUnitTesting({ additionalFeatures: [updatesMainFeature] });
  const errors = ["first line\nand thousands more", "first line", "first line", "first line"];
  substitute(di, updaterInjectable, {
    check: async () => ({ version: "2.0.0" }),
    download: async () => {
      throw new Error(errors.shift());
    },
    downloadsByItself: () => true,
  } as never);
  const news = di.inject(newsInjectable).current;
  const told: unknown[] = [];

  for (const source of ["timer", "timer", "tray", "tray"]) {
    await expect(di.inject(processCheckingForUpdatesInjectionToken)(source)).rejects.toThrow();
    told.push(news.get());
  }

  // Only the first line of an error is kept, so all four texts are equal. The second timed look
  // therefore leaves number 1 standing, and the two from the tray raise it to 2 and 3.
  const failure = "Ostrel 2.0.0 could not be installed. first line";
  expect(told).toEqual([1, 1, 2, 3].map((number) => ({ number, failure })));
});
