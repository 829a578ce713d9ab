/*
 * Turns manifest files into separate YAML texts that are ready for kubectl. Each file is rendered
 * if it is a template, parsed into documents, freed of empty ones, labelled and written out again.
 * The first failure throws, with the step and the file in its message, and resource-stack.ts makes
 * an error result of it.
 */
import { handlebars } from "#core/utilities/parsers/handlebars.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { isPlainRecord } from "#kube/api/documents.ts";
import type { TemplateFile } from "./contracts.ts";

/** The value, or an error that says what was being done. */
export const unwrapWhile = <Value>(doing: string, given: Result<Value>): Value =>
  unwrapResult(result.addContextToError(`failed to ${doing}`)(given));

/** Makes one YAML text of each object in the files, with labels added. Throws where one can't be read. */
export const renderManifests = (
  files: readonly TemplateFile[],
  templateContext: Readonly<Record<string, unknown>>,
  labels: Readonly<Record<string, string>>,
): readonly string[] =>
  files.flatMap(({ filePath, contents }) => {
    const text = filePath.endsWith(".hb")
      ? unwrapWhile(
          `compile template for "${filePath}"`,
          result.andThen((render: (context: unknown) => Result<string>) => render(templateContext))(
            handlebars.compile(contents),
          ),
        )
      : contents;

    const documents = unwrapWhile(`parse yaml for "${filePath}"`, yaml.parseAll(text.trim()));

    // An empty document parses to null and is dropped here, as are lists, bare values and "{}".
    return documents
      .filter((document) => isPlainRecord(document) && Object.keys(document).length > 0)
      .map((document) =>
        unwrapWhile(
          `stringify yaml for "${filePath}"`,
          yaml.stringify(withLabels(document as Readonly<Record<string, unknown>>, labels)),
        ),
      );
  });

/**
 * Labels given here win over those of the same name in the document, while its others stay. A
 * document without a metadata record passes unchanged.
 */
const withLabels = (
  document: Readonly<Record<string, unknown>>,
  labels: Readonly<Record<string, string>>,
) => {
  const { metadata } = document;

  return isPlainRecord(metadata)
    ? {
        ...document,
        metadata: { ...metadata, labels: { ...(metadata.labels as object), ...labels } },
      }
    : document;
};
