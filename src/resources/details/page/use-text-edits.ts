import { pick } from "es-toolkit";
import { reaction } from "mobx";
import { useEffect, useState } from "react";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import { type BaseKubeObjectStore, getResourceDescriptor } from "#kube/stores/base-store.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { createTextEdits, type TextEdit, type TextEdits } from "./text-edits.ts";
import { getUnsavedTexts } from "./unsaved-texts.ts";

type ObjectWithTexts = KubeObject & {
  readonly data?: Readonly<Record<string, string>> | undefined;
};

/** An object may change again between the question what it is like and the answer to the patch. */
const mostAttempts = 4;

/** Throws for texts that others have changed, too, until the user knows of it. */
const save = async <SomeObject extends ObjectWithTexts>(
  store: BaseKubeObjectStore<SomeObject>,
  object: SomeObject,
  edits: TextEdits,
) => {
  for (let attempt = 1; ; attempt += 1) {
    const current = unwrapResult(await store.api.getV2({ desc: getResourceDescriptor(object) }));
    const overtaken = edits.compareWith(current?.data ?? {});

    if (overtaken.length > 0) {
      throw new Error(
        `Others have changed "${overtaken.join('", "')}" meanwhile. Your text stays: compare it with what is there now, and save again to replace that.`,
      );
    }

    const data = Object.fromEntries([...edits.edited].map(([name, { text }]) => [name, text]));

    try {
      const metadata = pick(current?.metadata ?? object.metadata, ["resourceVersion"]);
      await store.patch(object, { metadata, data }, "merge");
      edits.markAsSaved(data);

      return;
    } catch (error) {
      if (getErrorStatus(error) !== 409 || attempt === mostAttempts) {
        throw error;
      }
    }
  }
};

/** What the user changes in the texts of an object, in its details. */
export const useTextEdits = <SomeObject extends ObjectWithTexts>(
  store: BaseKubeObjectStore<SomeObject>,
  { object, clusterId, tabId }: DetailsProps<SomeObject>,
) => {
  const [unsaved] = useState(() =>
    getUnsavedTexts<Readonly<Record<string, TextEdit>>>({ clusterId, tabId }, object.selfLink),
  );
  const [edits] = useState(() => createTextEdits(object.data ?? {}, unsaved.read()));

  useEffect(
    () =>
      reaction(
        () => Object.fromEntries(edits.edited),
        (edited) => unsaved.keep(edits.edited.size > 0 ? edited : undefined),
      ),
    [edits, unsaved],
  );
  // What it finds to be saved is no longer kept.
  useEffect(() => edits.follow(object.data ?? {}), [edits, object]);

  return { edits, save: () => save(store, object, edits) };
};
