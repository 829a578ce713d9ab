/*
 * Reads kubeconfigs and takes contexts out of them. Reading leads from the file to its parsed
 * config, on to one context with its cluster and user, and from there to the server's address.
 * Removing works on the text through a YAML document instead, since the parsed config has lost
 * comments and layout. A failure to read or parse is handed on as a result, and the steps after it
 * are skipped.
 */
import { isMap, isScalar, isSeq, parseDocument } from "yaml";
import { directoryForKubeConfigsInjectionToken } from "#core/application-paths/contracts.ts";
import { isLogicalChildPathInjectionToken } from "#core/basics/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { provide } from "#core/container/injectable.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { isString } from "#core/utilities/values/guards.ts";
import {
  type Kubeconfig,
  readKubeconfig,
  validateKubeconfigContext,
} from "#kube/kubeconfigs/format/contracts.ts";
import {
  readFileAtomicallyInjectionToken,
  removeFileIfExistsInjectionToken,
  writeFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";
import {
  loadValidatedConfigFromFileInjectionToken,
  readKubeconfigContextsInjectable,
  removeContextFromKubeconfigInjectable,
} from "../contracts.ts";
import { readApiUrlInjectable } from "../files.ts";

type Options = { readonly signal?: AbortSignal };

/**
 * Gives a function that reads a file and keeps the config without the list of problems. To its
 * callers, an entry that was left out is simply not there.
 */
const getReadFile = (di: Di) => {
  const readFile = di.inject(readFileAtomicallyInjectionToken);

  return async (filePath: string, options?: Options): Promise<Result<Kubeconfig, Error>> => {
    const text = await readFile(filePath, options);
    const read = text.isOk ? readKubeconfig(text.value) : text;

    return result.map(read, ({ config }) => config);
  };
};

export const loadValidatedConfigFromFileInjectable = provide(
  loadValidatedConfigFromFileInjectionToken,
  (di) => {
    const readFile = getReadFile(di);

    return async (filePath: string, contextName: string, options?: Options) => {
      const config = await readFile(filePath, options);

      return config.isOk ? validateKubeconfigContext(config.value, contextName) : config;
    };
  },
);

export const readApiUrlImplementation = implement(readApiUrlInjectable, (di) => {
  const load = di.inject(loadValidatedConfigFromFileInjectionToken);

  return async (filePath, contextName, options) => {
    const config = await load(filePath, contextName, options);

    if (!config.isOk) {
      return config;
    }

    // The first `cluster` is the named entry, the second the object in it. Reading checks only
    // that this is an object, so `server` may be missing or no text.
    const { server } = config.value.cluster.cluster;

    return isString(server)
      ? result.ok(server)
      : result.error(new Error(`The cluster of the context '${contextName}' names no server`));
  };
});

export const readKubeconfigContextsImplementation = implement(
  readKubeconfigContextsInjectable,
  (di) => {
    const readFile = getReadFile(di);

    // A current context that is no text is told as none. One that is a text is passed on even if
    // no context has that name.
    return async (filePath) =>
      result.map(await readFile(filePath), ({ contexts, "current-context": current }) => ({
        names: contexts.map(({ name }) => name),
        current: isString(current) ? current : undefined,
      }));
  },
);

export const removeContextFromKubeconfigImplementation = implement(
  removeContextFromKubeconfigInjectable,
  (di) => {
    const readFile = di.inject(readFileAtomicallyInjectionToken);
    const writeFile = di.inject(writeFileAtomicallyInjectionToken);
    const removeFile = di.inject(removeFileIfExistsInjectionToken);
    const isInFolder = di.inject(isLogicalChildPathInjectionToken);

    return async (filePath, contextName, { newCurrentContext } = {}) => {
      const text = await readFile(filePath);
      // A failure up to here returns before anything is written, so the file stays as it was.
      const changed = text.isOk ? removeContext(text.value, contextName, newCurrentContext) : text;

      if (!changed.isOk) {
        return changed;
      }

      // Both conditions are needed to remove the file. One that is emptied elsewhere is written
      // back with an empty list, and a pasted one that still has contexts is kept too.
      const { isEmpty, newText } = changed.value;
      const isPasted = isInFolder(await di.inject(directoryForKubeConfigsInjectionToken), filePath);

      // What was pasted is nobody else's, and still holds credentials.
      return isEmpty && isPasted ? removeFile(filePath) : writeFile(filePath, newText);
    };
  },
);

/** Keeps the text as it is as far as possible: it is the user's own. */
const removeContext = (
  text: string,
  contextName: string,
  newCurrentContext: string | undefined,
): Result<{ readonly isEmpty: boolean; readonly newText: string }, Error> => {
  // The config itself is not used. This turns down what is no kubeconfig before the text is parsed
  // a second time, with an error that gives a place and doesn't quote the text.
  const read = readKubeconfig(text);

  if (!read.isOk) {
    return read;
  }

  // All values are texts to it, so none is written in another way.
  const document = parseDocument(text, { schema: "failsafe" });
  const contexts = document.get("contexts");

  if (!isSeq(contexts)) {
    return result.error(new Error("The kubeconfig has no contexts"));
  }

  // `true` asks for the node instead of its value, because the node also knows how the name is
  // written, with quotes or without.
  const getName = (item: unknown) => (isMap(item) ? item.get("name", true) : undefined);
  const isNamed = (name: string) => (item: unknown) => getName(item)?.value === name;
  // Looked up before the list changes. A name that no context has gives nothing, and the current
  // context is then left alone.
  const newCurrent = newCurrentContext && getName(contexts.items.find(isNamed(newCurrentContext)));

  // Of several with the name, the first is the one that the user sees as a cluster.
  const removed = contexts.items.find(
    (item) => isNamed(contextName)(item) && isMap(item) && item.get("context"),
  );
  // Compared as objects, not by name, so a second context with the same name stays. If none was
  // found, nothing is taken out.
  contexts.items = contexts.items.filter((item) => item !== removed);
  const isEmpty = contexts.items.length === 0;

  if (isEmpty) {
    // What remains of the old list is a comment on its first context.
    document.set("contexts", []);
  }

  // The clone brings the quotes along, so "0123" stays a text, but not the comment, which belongs
  // to the context's entry.
  if (isScalar(newCurrent)) {
    document.set("current-context", Object.assign(newCurrent.clone(), { comment: undefined }));
  }

  // A width of 0 keeps long values from being folded. The other two options copy the user's style:
  // `contexts:` followed by `  - ` indents lists while `- ` at the line's start doesn't, and a `{
  // ` anywhere in the text keeps the spaces inside braces.
  const newText = document.toString({
    lineWidth: 0,
    indentSeq: /^contexts:.*\n(?:\s*#.*\n)* +-/m.test(text),
    flowCollectionPadding: /\{ /.test(text),
  });

  return result.ok({ isEmpty, newText });
};
