/*
 * Turns the label and field selectors of requests into functions that test labels or objects. A
 * selector is parsed completely before a function is returned, so a malformed one is refused as a
 * bad request before anything is filtered. All conditions of a selector have to hold, and an empty
 * selector accepts everything.
 */
import { badRequest } from "./refusal.ts";
import type { StoredObject } from "./store.ts";

type Labels = Readonly<Record<string, string>>;

/**
 * Matches one requirement at the start of the text, with the comma after it: `!key`, `key`, or a
 * key with an operator and a value or set. Splitting at commas wouldn't do, as sets contain some
 * themselves.
 */
const labelRequirement =
  /^\s*(?:(?<absent>!)\s*(?<missing>[^\s=!,()]+)|(?<key>[^\s=!,()]+)\s*(?:(?<operator>==?|!=|\s(?:not)?in\b)\s*(?:\((?<set>[^)]*)\)|(?<value>[^\s,()]*)))?)\s*(?:,|$)/;

/** "app=web,tier in (a, b),!old" as a condition for labels. */
export const parseLabelSelector = (selector: string): ((labels?: Labels) => boolean) => {
  const conditions: ((labels: Labels) => boolean)[] = [];
  let rest = selector;

  while (rest) {
    const found = labelRequirement.exec(rest);

    if (!found?.groups) {
      throw badRequest(`unable to parse requirement: found '${rest}'`);
    }

    const { missing, key = "", operator, set, value = "" } = found.groups;
    // "tier in (a, b)" gives ["a", "b"], and "app=web" gives ["web"].
    const values = set === undefined ? [value] : set.split(",").map((one) => one.trim());
    // Each match takes at least a key, so the rest shrinks and the loop ends.
    rest = rest.slice(found[0].length);

    if (missing) {
      conditions.push((labels) => !(missing in labels));
    } else if (!operator) {
      conditions.push((labels) => key in labels);
    } else if (operator === "!=" || operator.trim() === "notin") {
      // Objects without the label pass too. An empty string as the fallback would make `app!=`
      // reject them.
      conditions.push((labels) => !values.includes(labels[key] ?? Number.NaN.toString()));
    } else {
      // Without the check for the key, `app=` would also match objects that lack the label.
      conditions.push((labels) => key in labels && values.includes(labels[key] ?? ""));
    }
  }

  return (labels = {}) => conditions.every((condition) => condition(labels));
};

// What can be asked for besides the name and the namespace, by collection.
const selectableFields: Readonly<Record<string, readonly string[]>> = {
  "/pods": [
    "spec.nodeName",
    "spec.restartPolicy",
    "spec.schedulerName",
    "spec.serviceAccountName",
    "spec.hostNetwork",
    "status.phase",
    "status.podIP",
    "status.nominatedNodeName",
  ],
  "/secrets": ["type"],
  "/namespaces": ["status.phase"],
  "/nodes": ["spec.unschedulable"],
  "/events": [
    "involvedObject.kind",
    "involvedObject.namespace",
    "involvedObject.name",
    "involvedObject.uid",
    "involvedObject.apiVersion",
    "involvedObject.resourceVersion",
    "involvedObject.fieldPath",
    "reason",
    "reportingComponent",
    "source",
    "type",
  ],
  "batch/jobs": ["status.successful"],
  "apps/replicasets": ["status.replicas"],
};

/** "metadata.name=web,spec.nodeName!=one" as a condition for objects. */
export const parseFieldSelector = (
  selector: string,
  collection: string,
): ((object: StoredObject) => boolean) => {
  const conditions = selector
    .split(",")
    .filter(Boolean)
    .map((requirement) => {
      // The field ends at the first "=" or "!", and the value may contain further ones.
      const [, field = "", operator, value] = /^([^=!]+)(==?|!=)(.*)$/.exec(requirement) ?? [];
      const isKnown =
        ["metadata.name", "metadata.namespace"].includes(field) ||
        selectableFields[collection]?.includes(field);

      // No operator means that the requirement couldn't be parsed. Otherwise the field isn't
      // selectable in this collection.
      if (!operator || !isKnown) {
        throw badRequest(
          operator
            ? `field label not supported: ${field}`
            : `invalid selector: '${selector}'; can't understand '${requirement}'`,
        );
      }

      // Missing fields count as empty, so `spec.nodeName=` finds pods without a node. Other values
      // are compared as text, such as "true".
      return (object: StoredObject) => {
        // biome-ignore lint/suspicious/noExplicitAny: a path through any object
        const found = field.split(".").reduce<any>((value, key) => value?.[key], object) ?? "";

        return (String(found) === value) === (operator !== "!=");
      };
    });

  return (object) => conditions.every((condition) => condition(object));
};
