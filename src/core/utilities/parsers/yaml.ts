import {
  type CreateNodeOptions,
  type DocumentOptions,
  type ParseOptions,
  parse,
  parseAllDocuments,
  type SchemaOptions,
  stringify,
  type ToStringOptions,
  YAMLParseError,
} from "yaml";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";

/** The error that is thrown, and found in error Results, for a text that is no YAML. */
export const YamlException = YAMLParseError;

type ReadOptions = ParseOptions & DocumentOptions & SchemaOptions;
type WriteOptions = ReadOptions & CreateNodeOptions & ToStringOptions;

// The tools of Kubernetes go by an older YAML than the library does. A file mode of 0400 must not
// reach them as 400, which is another mode, nor the text "yes" as a truth value.

const octalNumber = {
  tag: "tag:yaml.org,2002:int",
  default: true,
  test: /^[-+]?0[0-7]+$/,
  resolve: (text: string) => Number.parseInt(text, 8),
};

const likeKubernetes: ReadOptions = {
  merge: true,
  customTags: (tags) => [octalNumber, ...tags],
};

/** Reads and writes YAML without throwing: `yaml.parse(manifest)`. */
export const yaml = {
  parse: withTryForResult((text: string) => parse(text, likeKubernetes)),

  /** The values of all documents in a text. */
  parseAll: withTryForResult((text: string, options?: ReadOptions) =>
    parseAllDocuments(text, { ...likeKubernetes, ...options }).map((document): unknown => {
      const [error] = document.errors;

      if (error) {
        throw error;
      }

      return document.toJS();
    }),
  ),

  stringify: withTryForResult((value: unknown, options?: WriteOptions) =>
    stringify(value ?? null, { compat: "yaml-1.1", aliasDuplicateObjects: false, ...options }),
  ),
};
