/*
 * Derives details from the object itself: one row for its conditions and one section of YAML for
 * each remaining top-level field that is not empty.
 */
import { omit, startCase } from "es-toolkit";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { markRoundedNumbers } from "#core/utilities/values/whole-numbers.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { Condition } from "#ui/components/drawer/condition-badge.tsx";
import { Pre } from "#ui/elements/elements.ts";
import { type DetailsSection, type KindDetails, toRow } from "./kind-details.tsx";
import { toConditions } from "./values.tsx";

/**
 * The number 70 places it after the common rows, the last of which has 65.
 */
const conditionsRow = toRow(
  [
    "Conditions",
    ({ object }: { readonly object: KubeObject }) =>
      toConditions(object.status?.conditions as readonly Condition[] | undefined),
  ],
  70,
);

/**
 * The title comes from the field's name: "roleRef" becomes "Role Ref".
 */
const toSection = ([field, content]: readonly [string, unknown]): DetailsSection => ({
  title: startCase(field),
  orderNumber: 10,
  Component: () => {
    // Gives a result and not a plain text; if it failed, the block stays empty.
    const text = yaml.stringify(markRoundedNumbers(content));

    return (
      <Pre
        $padding="s"
        $color="textHighlight"
        $font={{ size: "xs", forceWrap: true, lineHeight: "normal" }}
        $style={{ whiteSpace: "pre-wrap" }}
      >
        {text.isOk && text.value}
      </Pre>
    );
  },
});

/**
 * Drops {} and [], but keeps null, 0, false and "", which are values too.
 */
const isWorthShowing = ([, content]: readonly [string, unknown]) =>
  typeof content !== "object" || content === null || Object.keys(content).length > 0;

/** The details of objects of kinds that nobody has written any for: all that they hold. */
export const getDetailsOfAnyKind = (object: KubeObject): KindDetails => {
  const { apiVersion: _version, kind: _kind, metadata: _metadata, ...fields } = object;

  // Conditions have their own row, so they are taken out of the status. A status that held nothing
  // else becomes {} and is filtered out.
  return {
    rows: [conditionsRow],
    sections: Object.entries({ ...fields, status: omit(object.status ?? {}, ["conditions"]) })
      .filter(isWorthShowing)
      .map(toSection),
  };
};
