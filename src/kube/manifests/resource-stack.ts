/*
 * Applies or deletes a named set of manifests in one cluster. All four methods come from getRun:
 * files are read or taken as given, rendered with the labels of the stack, and handed to kubectl
 * together with a selector for the stack's name. Errors come back as results that name the verb
 * and the stack.
 */
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { productNameInjectable } from "#core/platform/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import {
  readDirectoryNamesInjectable,
  readFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";
import {
  kubectlApplyAllInjectionToken,
  kubectlDeleteAllInjectionToken,
  type RunOnStack,
  resourceStackInjectionToken,
  type TemplateFile,
} from "./contracts.ts";
import { renderManifests, unwrapWhile } from "./render-manifests.ts";

type Stack = { readonly clusterId: string; readonly name: string };

export const resourceStackInjectable = getInjectable({
  id: "resource-stack",
  injectionToken: resourceStackInjectionToken,
  lifecycle: getKeyedSingletonLifecycleForObject<Stack>()("clusterId", "name")(),
  instantiate: (di, { clusterId, name }: Stack) => {
    const joinPaths = di.inject(joinPathsInjectionToken);
    const readDirectoryNames = di.inject(readDirectoryNamesInjectable);
    const readFile = di.inject(readFileAtomicallyInjectionToken);
    const productName = di.inject(productNameInjectable);
    const applyAll = di.inject(kubectlApplyAllInjectionToken);
    const deleteAll = di.inject(kubectlDeleteAllInjectionToken);

    // The label set on the objects and the selector further down share this key. If they differed,
    // kubectl would pass over the stack's own objects.
    const nameLabel = "app.kubernetes.io/name";
    const labels = {
      [nameLabel]: name,
      "app.kubernetes.io/managed-by": productName,
      "app.kubernetes.io/created-by": "resource-stack",
    };

    const readFolder = async (folder: string): Promise<readonly TemplateFile[]> => {
      const fileNames = unwrapWhile(
        `read the name in the folder "${folder}"`,
        await readDirectoryNames(folder),
      );

      // The files are read at the same time, yet their order stays that of the names. One file
      // that can't be read fails the whole folder.
      return Promise.all(
        fileNames.map(async (fileName) => {
          const filePath = joinPaths(folder, fileName);

          return {
            filePath,
            contents: unwrapWhile(`read file "${filePath}"`, await readFile(filePath)),
          };
        }),
      );
    };

    // The verb only words the error; what is done depends on runOnAll. The two must be passed as a
    // pair that fits.
    const getRun =
      <Given>(
        verb: "apply" | "delete",
        runOnAll: typeof applyAll,
        getFiles: (given: Given) => MaybePromise<readonly TemplateFile[]>,
      ): RunOnStack<Given> =>
      async (given, templateContext = {}, extraArgs = []) => {
        const fail = (reason: string) =>
          result.error(`Failed to ${verb} all of resource stack "${name}": ${reason}`);
        let resources: readonly string[];

        try {
          // Everything is read and rendered before kubectl starts, so one broken file means that
          // nothing of the stack is applied or deleted. The await stands inside the try, so errors
          // from reading a folder are caught as well.
          resources = renderManifests(await getFiles(given), templateContext, labels);
        } catch (error) {
          return fail(`Failed to render templates: ${formatUnknownError(error)}`);
        }

        const hasSelector = extraArgs.some((argument) => ["-l", "--label"].includes(argument));
        // For "some-stack" without further arguments, extraArgs is "-l" and
        // "app.kubernetes.io/name=some-stack". A selector from the caller takes the place of this
        // one. As extraArgs is given in both cases, the usual arguments of
        // kubectlApplyAllInjectable, "-o json", don't come into play for stacks.
        const outcome = await runOnAll({
          clusterId,
          resources,
          extraArgs: hasSelector ? extraArgs : [...extraArgs, "-l", `${nameLabel}=${name}`],
        });

        return outcome.isOk ? outcome : fail(outcome.error);
      };

    return {
      kubectlApplyFolder: getRun("apply", applyAll, readFolder),
      kubectlDeleteFolder: getRun("delete", deleteAll, readFolder),
      kubectlApplyResources: getRun("apply", applyAll, (files: readonly TemplateFile[]) => files),
      kubectlDeleteResources: getRun(
        "delete",
        deleteAll,
        (files: readonly TemplateFile[]) => files,
      ),
    };
  },
});
