/*
 * Answers requests for usage with figures computed from names and the clock, so nothing has to be
 * measured or kept. Objects come from the store, are filtered, and get a figure per container, or
 * one for the whole object if it has no containers.
 */
import { answer, type Call } from "../call.ts";
import { notFound } from "../refusal.ts";
import { parseLabelSelector } from "../selectors.ts";
import type { Store, StoredObject } from "../store.ts";

const window = 15_000;

/** A figure that goes up and down over some minutes, differently for each name. */
const getWave = (name: string, low: number, high: number) => {
  // The name "a" gives (7 * 31 + 97) % 997 = 314. The same number sets the pace and the height
  // below: 1/11 further per window, and at most 0.3 + 14 / 140 = 0.4 of the range.
  const phase = [...name].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 997, 7);
  const wave = Math.sin(phase + Math.floor(Date.now() / window) / (5 + (phase % 7)));

  return Math.round(low + ((high - low) * (1 + wave) * (0.3 + (phase % 100) / 140)) / 2);
};

/**
 * Memory gets a name of its own, and so another phase than the cpu.
 */
const measure = (name: string, share = 1) => ({
  cpu: `${getWave(name, 2e6, 150e6) * share}n`,
  memory: `${getWave(`${name} memory`, 20_000, 300_000) * share}Ki`,
});

/** The usage of pods and nodes, as a metrics server tells it. */
export const createMetrics = (store: Store) => {
  const describe = ({ metadata, spec }: StoredObject) => ({
    metadata: {
      name: metadata.name,
      namespace: metadata.namespace,
      creationTimestamp: new Date().toISOString(),
      labels: metadata.labels,
    },
    timestamp: new Date(Math.floor(Date.now() / window) * window).toISOString(),
    window: `${window / 1_000}s`,
    ...(spec.containers
      ? {
          containers: spec.containers.map(({ name }: { name: string }) => ({
            name,
            usage: measure(`${metadata.name}/${name}`),
          })),
        }
      : { usage: measure(metadata.name, 30) }),
  });

  return ({ resource, namespace, name, parameters, response }: Call) => {
    const kind = { apiVersion: "metrics.k8s.io/v1beta1", kind: resource.kind };
    const isSelected = parseLabelSelector(parameters.get("labelSelector") ?? "");
    // A pod that isn't running has no usage, so asking for it by name ends in the refusal below.
    const measured = store
      .list(`/${resource.plural}`, namespace)
      .filter(
        ({ metadata, spec, status }) =>
          (!spec.containers || status.phase === "Running") &&
          (!name || metadata.name === name) &&
          isSelected(metadata.labels),
      )
      .map(describe);

    if (name && measured.length === 0) {
      throw notFound(resource, name);
    }

    answer(
      response,
      200,
      name
        ? { ...kind, ...measured[0] }
        : { ...kind, kind: `${resource.kind}List`, metadata: {}, items: measured },
    );
  };
};
