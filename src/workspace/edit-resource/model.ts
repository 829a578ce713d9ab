import { isEqual } from "es-toolkit";
import { action, computed, observable, runInAction } from "mobx";
import { createElement } from "react";
import type { ShowNotification } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { isPlainRecord, type PartialJsonApiData } from "#kube/api/documents.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import { createKubeApiURL, parseKubeApi } from "#kube/api/paths.ts";
import { createGuardedPatch } from "./guarded-patch.ts";
import { mergeChanges } from "./merge-changes.ts";

/**
 * A label on saved objects: the version of the API that the user edits them in. It stands in clusters, and so
 * never changes.
 */
export const apiVersionLabel = "k8sostrel.dev/api-version";

export type EditResourceTabData = {
  /** What the user has typed. */
  readonly draft?: string | undefined;
  /** The object as the server gave it, or as it was saved last. */
  readonly firstDraft?: string | undefined;
};

type Dependencies = {
  readonly dynamicTabData: Reactive<EditResourceTabData>;
  readonly updateTabData: (changed: EditResourceTabData) => void;
  readonly resourceSelfLink: string;
  readonly requestKubeResource: (
    selfLink: string,
    signal: AbortSignal,
  ) => Promise<Result<unknown, Error>>;
  readonly requestPatchKubeResource: (
    selfLink: string,
    patch: readonly object[],
  ) => Promise<Result<{ readonly kind: string; readonly name: string }, Error>>;
  readonly showErrorNotification: ShowNotification;
  readonly showSuccessNotification: ShowNotification;
  readonly logError: (message: string, error: unknown) => void;
};

/** "v1" of "apps/v1" */
const getVersion = (apiVersion: string) => apiVersion.split("/").at(-1) ?? "";

const withoutVersionLabel = (object: unknown) => {
  const labels = (object as PartialJsonApiData | undefined)?.metadata?.labels;

  if (!isPlainRecord(labels)) {
    return object;
  }

  const { [apiVersionLabel]: _, ...others } = labels;
  const { metadata, ...rest } = object as PartialJsonApiData;
  const { labels: __, ...otherMetadata } = metadata ?? {};

  return {
    ...rest,
    metadata: { ...otherMetadata, ...(Object.keys(others).length > 0 && { labels: others }) },
  };
};

const isSameObject = (one: string | undefined, other: string | undefined) => {
  const [first, second] = [one, other].map((text) => yaml.parse(text ?? ""));

  return (
    first?.isOk &&
    second?.isOk &&
    isEqual(withoutVersionLabel(first.value), withoutVersionLabel(second.value))
  );
};

/** An object of a cluster that the user edits as YAML. */
export class EditResourceModel {
  readonly #dependencies: Dependencies;

  /** The object as it was loaded. */
  readonly resource = observable.box<PartialJsonApiData | undefined>(undefined, { deep: false });

  /** The cluster no longer has it. */
  readonly gone = observable.box(false);

  readonly #savedText = observable.box<string | undefined>(undefined);

  /** What the text is compared with: the object as the user last saw it saved. */
  readonly savedText = computed(
    () => this.#savedText.get() ?? this.#dependencies.dynamicTabData.get().firstDraft ?? "",
  );

  /** What the editor shows, and tells. */
  readonly configuration;

  constructor(dependencies: Dependencies) {
    this.#dependencies = dependencies;
    const error = observable.box<string | null>(null);

    this.configuration = {
      value: computed(() => {
        const { draft, firstDraft } = dependencies.dynamicTabData.get();

        return draft ?? firstDraft ?? "";
      }),
      onChange: action((draft: string) => {
        dependencies.updateTabData({ draft });
        error.set(null);
      }),
      error: {
        value: error,
        onChange: action((text: string) => error.set(text)),
      },
    };
  }

  /** Reads an object in the version that it was edited in last, if the cluster still serves that. */
  readonly loadResource = async (selfLink: string): Promise<Result<unknown, Error>> => {
    const { requestKubeResource } = this.#dependencies;
    const { signal } = new AbortController();
    const first = await requestKubeResource(selfLink, signal);
    const labels = first.isOk && (first.value as PartialJsonApiData).metadata?.labels;
    const apiVersion = isPlainRecord(labels) && labels[apiVersionLabel];

    if (typeof apiVersion !== "string") {
      return first;
    }

    const parts = parseKubeApi(selfLink);

    if (!parts) {
      return result.error(new Error(`Object's selfLink is invalid: "${selfLink}"`));
    }

    const second = await requestKubeResource(createKubeApiURL({ ...parts, apiVersion }), signal);

    return !second.isOk && getErrorStatus(second.error) === 404 ? first : second;
  };

  /** What the user has typed since the object was loaded or saved. */
  readonly hasUnsavedText = (): boolean => {
    const { draft } = this.#dependencies.dynamicTabData.get();

    return draft !== undefined && !this.gone.get() && !isSameObject(draft, this.savedText.get());
  };

  readonly load = async (): Promise<void> => {
    const { resourceSelfLink, dynamicTabData, updateTabData, showErrorNotification } =
      this.#dependencies;
    const loaded = await this.loadResource(resourceSelfLink);

    if (!loaded.isOk) {
      if (getErrorStatus(loaded.error) === 404) {
        runInAction(() => this.gone.set(true));
      } else {
        showErrorNotification(
          `Failed to load resource: ${loaded.error.message || "Unknown error"}`,
        );
      }

      return;
    }

    const object = loaded.value as PartialJsonApiData;
    const { managedFields: _, ...metadata } = object.metadata ?? {};
    const resource = { ...object, metadata };
    const text = yaml.stringify(resource);

    if (!text.isOk) {
      showErrorNotification(`Loading resource failed: ${formatUnknownError(text.error)}`);

      return;
    }

    runInAction(() => {
      const { draft, firstDraft } = dynamicTabData.get();
      this.resource.set(resource);
      this.#savedText.set(undefined);
      updateTabData({
        firstDraft: text.value,
        // All of it has been saved. Kept, it would also keep an old version of the object.
        ...(draft !== undefined && isSameObject(draft, firstDraft) && { draft: undefined }),
      });
    });
  };

  /** Gives up what the user has typed, for the object as it is now. */
  readonly reload = async (): Promise<void> => {
    runInAction(() => this.#dependencies.updateTabData({ draft: undefined }));
    await this.load();
  };

  /** Gives null when nothing was saved. */
  readonly save = async (): Promise<null | readonly []> => {
    const { dynamicTabData, updateTabData, resourceSelfLink } = this.#dependencies;
    const { showErrorNotification, showSuccessNotification, requestPatchKubeResource, logError } =
      this.#dependencies;

    const text = this.configuration.value.get();
    const parsed = [text, dynamicTabData.get().firstDraft ?? text].map((its) => yaml.parse(its));
    const invalid = parsed.find((its) => !its.isOk);

    // The parser also refuses a text of several documents, which would lose all but one.
    if (invalid) {
      showErrorNotification("Cannot save resource, invalid YAML");
      logError("Cannot save resource, invalid YAML", invalid.error);

      return null;
    }

    const [edited, before] = parsed.map((its) => its.isOk && its.value) as [
      PartialJsonApiData,
      PartialJsonApiData,
    ];

    const fail = (reason: string) => {
      showErrorNotification(`Failed to save resource: ${reason}`);

      return null;
    };

    const reason = findReasonNotToSave(before, edited);

    if (reason) {
      return fail(reason);
    }

    const apiVersion = edited.apiVersion ?? "";
    const saved = {
      ...edited,
      metadata: {
        ...edited.metadata,
        labels: {
          ...(edited.metadata?.labels as object | undefined),
          [apiVersionLabel]: getVersion(apiVersion),
        },
      },
    };
    const patched = await requestPatchKubeResource(
      getTarget(resourceSelfLink, apiVersion),
      createGuardedPatch(before, saved),
    );

    if (!patched.isOk) {
      const isOvertaken =
        getErrorStatus(patched.error) === 422 && refusedPatch.test(patched.error.message);

      return fail(
        isOvertaken && (await this.#catchUp(before, edited))
          ? "Others have changed the same lists meanwhile. Yours stay in the text: compare them with the saved object, and save again to replace it."
          : patched.error.message || "Unknown error",
      );
    }

    showSuccessNotification(
      createElement(
        "span",
        null,
        `${patched.value.kind} `,
        createElement("b", null, patched.value.name),
        " updated.",
      ),
    );

    const savedText = yaml.stringify(saved);

    if (!savedText.isOk) {
      showErrorNotification("Cannot save resource, invalid YAML");

      return null;
    }

    runInAction(() => {
      updateTabData({ firstDraft: savedText.value });
      this.#savedText.set(text);
    });
    // Defaults, and whatever else the cluster has made of it.
    await this.load();

    return [];
  };

  /** Puts what the user has changed into the object as it is now. */
  async #catchUp(before: unknown, edited: unknown): Promise<boolean> {
    const { dynamicTabData, updateTabData } = this.#dependencies;
    await this.load();
    const current = yaml.parse(dynamicTabData.get().firstDraft ?? "");
    const merged = current.isOk
      ? yaml.stringify(mergeChanges(before, edited, current.value))
      : current;

    if (!merged.isOk) {
      return false;
    }

    runInAction(() => updateTabData({ draft: merged.value }));

    return true;
  }
}

/** All that a cluster says of a patch whose tests fail. */
const refusedPatch = /^the server rejected our request due to an error in our request/;

const identity = [
  ["kind", ({ kind }: PartialJsonApiData) => kind],
  ["name", ({ metadata }: PartialJsonApiData) => metadata?.name],
  ["namespace", ({ metadata }: PartialJsonApiData) => metadata?.namespace],
] as const;

/** What was typed must not go into another object. */
const findReasonNotToSave = (before: PartialJsonApiData, edited: unknown): string | undefined => {
  if (!isPlainRecord(edited) || !isPlainRecord(edited.metadata)) {
    return "The text is not an object of Kubernetes.";
  }

  const changed = identity.find(([, read]) => read(edited) !== read(before));

  return (
    changed &&
    `The ${changed[0]} of an object can't be changed. Create another object with the new one instead.`
  );
};

/** The object that the tab was opened for, whatever the text says, in the version of the text. */
const getTarget = (selfLink: string, apiVersion: string) => {
  const parts = parseKubeApi(selfLink);
  const [version = "", group = ""] = apiVersion.split("/").toReversed();

  return parts
    ? createKubeApiURL({
        ...parts,
        apiPrefix: group ? "/apis" : "/api",
        apiGroup: group,
        apiVersion: version,
      })
    : selfLink;
};
