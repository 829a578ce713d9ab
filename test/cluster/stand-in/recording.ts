import { readFileSync } from "node:fs";
import { join } from "node:path";
import { brotliDecompressSync } from "node:zlib";
import type { StoredObject } from "./store.ts";

/** A resource as aggregated discovery describes it. */
export type RecordedResource = {
  readonly resource: string;
  readonly responseKind: {
    readonly group: string;
    readonly version: string;
    readonly kind: string;
  };
  readonly scope: "Namespaced" | "Cluster";
  readonly singularResource: string;
  readonly verbs: readonly string[];
  readonly shortNames?: readonly string[];
  readonly categories?: readonly string[];
  readonly subresources?: readonly {
    readonly subresource: string;
    readonly responseKind: RecordedResource["responseKind"];
    readonly verbs: readonly string[];
  }[];
};

export type RecordedGroup = {
  readonly metadata: { readonly name?: string };
  readonly versions: readonly {
    readonly version: string;
    readonly resources: readonly RecordedResource[];
    readonly freshness?: string;
  }[];
};

/** The part of an OpenAPI schema that the server itself reads. */
export type Schema = {
  readonly type?: "object" | "array" | "string" | "integer" | "number" | "boolean";
  readonly $ref?: string;
  readonly allOf?: readonly Schema[];
  readonly required?: readonly string[];
  readonly properties?: Readonly<Record<string, Schema>>;
  readonly additionalProperties?: Schema | boolean;
  readonly items?: Schema;
  readonly default?: unknown;
  readonly enum?: readonly unknown[];
  readonly "x-kubernetes-group-version-kind"?: readonly RecordedResource["responseKind"][];
  readonly "x-kubernetes-patch-merge-key"?: string;
  readonly "x-kubernetes-patch-strategy"?: string;
  readonly "x-kubernetes-preserve-unknown-fields"?: boolean;
  readonly "x-kubernetes-int-or-string"?: boolean;
};

/** The fields that a cluster adds to objects that leave them out. */
export type Defaults = {
  /** Values of missing fields. */
  readonly missing?: Readonly<Record<string, unknown>>;
  /** What is added within fields that are there. */
  readonly within?: Readonly<Record<string, Defaults>>;
  /** What is added within every item of a list. */
  readonly items?: Defaults;
};

export type RecordedObject = Pick<StoredObject, "metadata">;

/** The answers of a real cluster that `record.ts` has kept. */
export type Recording = {
  readonly version: Readonly<Record<string, string>>;
  readonly groups: readonly RecordedGroup[];
  readonly schemas: Record<string, Schema>;
  /** By collection. */
  readonly defaults: Record<string, Defaults>;
  /** The objects that every cluster begins with, by collection. */
  readonly objects: Record<string, readonly RecordedObject[]>;
};

export const recordingPath = join(import.meta.dirname, "recording.json.br");

/** Read once for all clusters of a process. */
export const getRecording = (() => {
  let recording: Recording | undefined;

  return (): Recording => {
    recording ??= JSON.parse(brotliDecompressSync(readFileSync(recordingPath)).toString());

    return recording as Recording;
  };
})();

/** A schema without its references. */
export const resolveSchema = (schema: Schema | undefined): Schema | undefined => {
  const { $ref } = schema?.$ref ? schema : (schema?.allOf?.[0] ?? {});

  return $ref ? getRecording().schemas[$ref.slice("#/components/schemas/".length)] : schema;
};
