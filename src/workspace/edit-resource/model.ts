import { pick } from "es-toolkit";
import { action, computed, observable, runInAction } from "mobx";
import { createElement } from "react";
import type { ShowNotification } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { untilSecondPressIsPast } from "#core/utilities/promises/second-press.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { mergeChanges } from "#core/utilities/values/merge-changes.ts";
import { isPlainRecord, type PartialJsonApiData } from "#kube/api/documents.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import { createKubeApiURL, parseKubeApi } from "#kube/api/paths.ts";
import { createGuardedPatch } from "./guarded-patch.ts";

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
  /** The object that the draft was typed over, where the server has given another since. */
  readonly typedOver?: string | undefined;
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

/** The same object, as one that is edited in its version. */
const withVersionLabel = (object: PartialJsonApiData): PartialJsonApiData => ({
  ...object,
  metadata: {
    ...object.metadata,
    labels: {
      ...(object.metadata?.labels as object | undefined),
      [apiVersionLabel]: getVersion(object.apiVersion ?? ""),
    },
  },
});

/** An object of a cluster that the user edits as YAML. */
export class EditResourceModel {
  readonly #dependencies: Dependencies;

  /** The object as it was loaded. */
  readonly resource = observable.box<PartialJsonApiData | undefined>(undefined, { deep: false });

  /** Closes what tells that it could not be loaded or saved. */
  #closeFailure: () => unknown = noop;

  /** The cluster no longer has it. */
  readonly gone = observable.box(false);

  /** What the text is compared with. */
  readonly savedText = computed(() => this.#dependencies.dynamicTabData.get().firstDraft ?? "");

  /** What the user has typed since the object was loaded or saved. */
  readonly unsavedText = computed(() => {
    const { draft, firstDraft, typedOver = firstDraft } = this.#dependencies.dynamicTabData.get();

    return draft === typedOver ? undefined : draft;
  });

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

  /** Of a failure, only the first attempt tells the user. */
  readonly load = async ({ isRepeated = false } = {}): Promise<void> => {
    await this.#read(isRepeated);
  };

  /** Gives the object as it is now, or nothing. */
  async #read(isRepeated = false): Promise<PartialJsonApiData | undefined> {
    const { resourceSelfLink, dynamicTabData, updateTabData, showErrorNotification } =
      this.#dependencies;
    const loaded = await this.loadResource(resourceSelfLink);

    if (!loaded.isOk) {
      if (getErrorStatus(loaded.error) === 404) {
        runInAction(() => this.gone.set(true));
      } else if (!isRepeated) {
        this.#closeFailure = showErrorNotification(
          `Failed to load resource: ${loaded.error.message || "Unknown error"}`,
        );
      }

      return undefined;
    }

    this.#closeFailure();
    const object = loaded.value as PartialJsonApiData;
    const { managedFields: _, ...metadata } = object.metadata ?? {};
    const resource = { ...object, metadata };
    const text = yaml.stringify(resource);

    if (!text.isOk) {
      showErrorNotification(`Loading resource failed: ${formatUnknownError(text.error)}`);

      return undefined;
    }

    runInAction(() => {
      const draft = this.unsavedText.get();
      const { firstDraft, typedOver = firstDraft } = dynamicTabData.get();
      this.resource.set(resource);
      this.gone.set(false);
      updateTabData({
        firstDraft: text.value,
        draft,
        typedOver: draft === undefined ? undefined : typedOver,
      });
    });

    return resource;
  }

  /** Gives up what the user has typed, for the object as it is now. */
  readonly reload = async (): Promise<void> => {
    runInAction(() => this.#dependencies.updateTabData({ draft: undefined, typedOver: undefined }));
    await this.load();
  };

  /** Gives null when nothing was saved. */
  readonly save = async (): Promise<null | readonly []> => {
    const { dynamicTabData, updateTabData } = this.#dependencies;
    const { showErrorNotification, showSuccessNotification, logError } = this.#dependencies;
    this.#closeFailure();

    const text = this.configuration.value.get();
    const { firstDraft = text, typedOver = firstDraft } = dynamicTabData.get();
    const parsed = [text, typedOver].map((its) => yaml.parse(its));
    const invalid = parsed.find((its) => !its.isOk);

    // The parser also refuses a text of several documents, which would lose all but one.
    if (invalid) {
      this.#closeFailure = showErrorNotification("Cannot save resource, invalid YAML");
      logError("Cannot save resource, invalid YAML", invalid.error);

      return null;
    }

    const [typed, before] = parsed.map((its) => its.isOk && its.value) as [
      PartialJsonApiData,
      PartialJsonApiData,
    ];

    const fail = (reason: string) => {
      this.#closeFailure = showErrorNotification(`Failed to save resource: ${reason}`);

      return null;
    };

    const reason = findReasonNotToSave(before, typed);

    if (reason) {
      return fail(reason);
    }

    const edited = withPartsOfServer(typed, before);

    const patched = await this.#patch(before, edited);

    if (!patched.isOk) {
      return fail(patched.error.message || "Unknown error");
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

    const savedText = yaml.stringify(withVersionLabel(edited));

    if (!savedText.isOk) {
      showErrorNotification("Cannot save resource, invalid YAML");

      return null;
    }

    runInAction(() => {
      const hasTypedOn = this.configuration.value.get() !== text;
      updateTabData({
        firstDraft: savedText.value,
        typedOver: hasTypedOn ? savedText.value : undefined,
        ...(!hasTypedOn && { draft: undefined }),
      });
    });
    // Defaults, and whatever else the cluster has made of it.
    await this.load();

    return [];
  };

  /** Changes the object as the user has done it. What others have changed, too, is replaced only once he knows. */
  async #patch(before: PartialJsonApiData, edited: PartialJsonApiData) {
    const { resourceSelfLink, requestPatchKubeResource } = this.#dependencies;
    const target = getTarget(resourceSelfLink, edited.apiVersion ?? "");
    let patched = await requestPatchKubeResource(
      target,
      createPatch(before, withVersionLabel(edited)),
    );

    for (let attempt = 1; attempt < mostAttempts && isOvertaken(patched); attempt += 1) {
      const current = await this.#read();

      if (!current) {
        break;
      }

      const { value, isClash } = mergeChanges(before, edited, current);
      const isAnother = current.metadata?.uid !== before.metadata?.uid;

      if (isClash || isAnother) {
        await untilSecondPressIsPast();
        this.#putChangesInto(current, before);

        return result.error(new Error(isAnother ? objectIsAnother : valuesAreOthers));
      }

      patched = await requestPatchKubeResource(
        target,
        createPatch(current, withVersionLabel(value as PartialJsonApiData)),
      );
    }

    return patched;
  }

  /** Lets the text be the object as it is now, with what the user has changed, and his comments. */
  #putChangesInto(current: PartialJsonApiData, before: PartialJsonApiData) {
    const text = this.configuration.value.get();
    const typed = yaml.parse(text);

    if (!typed.isOk || !isPlainRecord(typed.value)) {
      // He types on.
      return;
    }

    const merged = mergeChanges(before, withPartsOfServer(typed.value, before), current);
    const content = merged.value as Readonly<Record<string, unknown>>;
    const draft = [yaml.rewrite(text, content), yaml.stringify(content)].find((its) => its.isOk);

    if (draft?.isOk) {
      runInAction(() =>
        this.#dependencies.updateTabData({ draft: draft.value, typedOver: undefined }),
      );
    }
  }
}

const objectIsAnother =
  "It was deleted meanwhile, and created anew. Your text stays: compare it with the new object, and save again to change that.";
const valuesAreOthers =
  "Others have changed the same values meanwhile. Your text stays: compare it with the saved object, and save again to replace it.";

/** Others may change an object all the time, such as its status. */
const mostAttempts = 4;

const isOvertaken = (patched: Result<unknown, Error>) =>
  !patched.isOk &&
  getErrorStatus(patched.error) === 422 &&
  refusedPatch.test(patched.error.message);

/** Nor is another object changed that has got the same name. */
const createPatch = (before: PartialJsonApiData, after: PartialJsonApiData) => {
  const uid = before.metadata?.uid;

  return [
    ...(uid === undefined ? [] : [{ op: "test", path: "/metadata/uid", value: uid }]),
    // The server has the object in the version that it is asked for.
    ...createGuardedPatch({ ...before, apiVersion: after.apiVersion }, after),
  ];
};

/** What the server writes by itself is no change of the user's, not even where he has left it out. */
const withPartsOfServer = (
  edited: PartialJsonApiData,
  before: PartialJsonApiData,
): PartialJsonApiData => ({
  ...pick(before as { readonly status?: unknown }, ["status"]),
  ...edited,
  metadata: {
    ...edited.metadata,
    ...pick(before.metadata ?? {}, ["creationTimestamp", "generation", "resourceVersion", "uid"]),
  },
});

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
