/*
 * Changes the signed-in user under a draft: what was written under one id must neither show nor
 * mix into what the next one writes.
 */
import { observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { provide } from "#core/container/injectable.ts";
import { createDraftOfUser } from "./page/draft.ts";

it("keeps what one user writes from the next one who signs in", () => {
  const userId = observable.box<string | undefined>("anna");
  const di = createContainer("window");
  di.register(provide(ostrelIdUserIdInjectionToken, () => userId));
  const draft = createDraftOfUser(di, { invited: "", method: "name" });
  draft.set({ invited: "carla" });

  runInAction(() => userId.set("ben"));
  expect(draft.get()).toEqual({ invited: "", method: "name" });

  // The change is laid over the empty draft, so "carla", still stored under "anna", doesn't come
  // back.
  draft.set({ method: "link" });
  expect(draft.get()).toEqual({ invited: "", method: "link" });
});
