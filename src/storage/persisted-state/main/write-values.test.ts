/*
 * Checks that the writer of values loses no change that comes while it finishes the one before. A
 * list takes the place of the file system, and the path is given as known, so that nothing is put
 * aside first.
 */
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { result } from "#core/utilities/results/result.ts";
import { writeJsonFileInjectable } from "#storage/file-system/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { persistedStateForMainFeature } from "./feature.ts";
import { createValueWriterInjectable, onExitOfProcessInjectable } from "./write-values.ts";

it.each([0, 1, 2, 3, 4, 5, 6, 7, 8])(
  "writes a change that comes %i turns after the one before is written",
  async (turns) => {
    const di = createContainer("test");
    registerFeature(di, persistedStateForMainFeature);
    di.permitSideEffects();
    substitute(di, onExitOfProcessInjectable, () => {});
    const written: unknown[] = [];
    const firstIsWritten = Promise.withResolvers<void>();
    substitute(di, writeJsonFileInjectable, async (_path, stored) => {
      written.push((stored as { readonly value: unknown }).value);
      // Resolved before the writer has its result, so the turns are counted from within the first
      // write.
      firstIsWritten.resolve();

      return result.ok();
    });
    const { write, untilWritten } = di.inject(createValueWriterInjectable)(["/value.json"]);
    const change = (value: string) =>
      write("/value.json", () => ({ storageKey: ["a"], type: "observable-box", value }));

    change("first");
    await firstIsWritten.promise;

    for (let turn = 0; turn < turns; turn += 1) {
      // Gives way for one turn of the microtask queue. The cases thus shift the second change,
      // turn by turn, across the writer's own awaits.
      await undefined;
    }

    change("second");
    await untilWritten();

    expect(written).toEqual(["first", "second"]);
  },
);
