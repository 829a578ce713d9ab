/*
 * Ties the text edits of one object to a component. They begin with the object's data and the
 * unsaved texts kept for the same tab and object, are written back there as they change, and are
 * compared with each new object that comes in. Saving patches the latest object and marks the
 * edits as saved only after that has succeeded.
 */
import { reaction } from "mobx";
import { useEffect, useState } from "react";
import { untilSecondPressIsPast } from "#core/utilities/promises/second-press.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import { patchLatest } from "#kube/stores/patch-latest.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { createTextEdits, type TextEdit, type TextEdits } from "./text-edits.ts";
import { getUnsavedTexts } from "./unsaved-texts.ts";

type ObjectWithTexts = KubeObject & {
  readonly data?: Readonly<Record<string, string>> | undefined;
};

/** Throws for texts that others have changed, too, until the user knows of it. */
const save = async <SomeObject extends ObjectWithTexts>(
  store: BaseKubeObjectStore<SomeObject>,
  object: SomeObject,
  edits: TextEdits,
) => {
  // Holds exactly what was sent, so that text typed while the patch is under way is not marked as
  // saved along with it.
  let data: Readonly<Record<string, string>> = {};

  await patchLatest(store, object, async (current) => {
    const overtaken = edits.findOvertaken(current.data ?? {});

    if (overtaken.length > 0) {
      // The wait comes before the comparison, because a save after the comparison may replace what
      // the others wrote.
      await untilSecondPressIsPast();
      edits.compareWith(current.data ?? {});

      throw new Error(
        `Others have changed "${overtaken.join('", "')}" meanwhile. Your text stays: compare it with what is there now, and save again to replace that.`,
      );
    }

    // Only edited names are sent: with "a" edited and "b" untouched, the patch has no "b".
    data = Object.fromEntries([...edits.edited].map(([name, { text }]) => [name, text]));

    return { data };
  });

  edits.markAsSaved(data);
};

/** What the user changes in the texts of an object, in its details. */
export const useTextEdits = <SomeObject extends ObjectWithTexts>(
  store: BaseKubeObjectStore<SomeObject>,
  { object, clusterId, tabId }: DetailsProps<SomeObject>,
) => {
  // Made once per mount, like the edits below, so another object needs a new mount.
  const [unsaved] = useState(() =>
    getUnsavedTexts<Readonly<Record<string, TextEdit>>>({ clusterId, tabId }, object.selfLink),
  );
  const [edits] = useState(() => createTextEdits(object.data ?? {}, unsaved.read()));

  // Has to be set up before the edits follow the object, as a reaction tells only of later
  // changes.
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
