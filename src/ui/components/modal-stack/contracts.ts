import { type ComponentType, createContext, use } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  type AnyToken,
  getInjectionToken2,
  getServiceInjectionToken,
  getTypedSpecifier,
  type TypedSpecifier,
} from "#core/container/injection-token.ts";
import { getScopedKindId, getTokenOfKind, toKindName } from "#core/container/scoped-kinds.ts";

// A modal is a question to the user. Whoever opens it awaits the answer, which is nothing if the user turns
// away:
//
//     export const openRenameModalInjectable = getModalOpenerInjectable(renameModalKind);
//
//     const name = await di.inject(openRenameModalInjectable)(pod);

type Input = readonly unknown[];

/** The identity of a modal, about what it is opened with and how it answers. */
export type ModalKind<Arguments extends Input = Input, Answer = unknown> = TypedSpecifier<
  { readonly arguments: Arguments; readonly answer: Answer },
  string
>;

/** `export const renameModalKind = getModalKind<[pod: Pod], string>()("rename")` */
export const getModalKind =
  <Arguments extends Input = [], Answer = void>() =>
  (specifier: string): ModalKind<Arguments, Answer> =>
    getTypedSpecifier<{ readonly arguments: Arguments; readonly answer: Answer }>()(
      toKindName("modal", specifier),
    );

/** Names a kind to everybody, as it belongs to the scope that registers it. */
export const getModalKindId = getScopedKindId;

export type ModalProps<Arguments extends Input = Input> = { readonly input: Arguments };

export type ModalDeclaration<Arguments extends Input = never, Answer = unknown> = {
  readonly Component: ComponentType<ModalProps<Arguments>>;
  /**
   * Answers when the user turns away by Escape or by a click beside the modal. Without it, both do nothing.
   */
  readonly onClose?: (() => Answer | undefined) | undefined;
  /** `false` leaves it to Escape alone, for what a click by mistake is not to end. */
  readonly closesByClickBeside?: boolean | undefined;
  /** For what only the user may decide, and no AI tool that drives the window. */
  readonly isForUserAlone?: boolean | undefined;
};

type OpenModal<Arguments extends Input, Answer> = (
  ...input: Arguments
) => Promise<Answer | undefined>;

/** The declarations of modals, for a kind and then for scopes. */
export const modalInjectionToken = getInjectionToken2<() => ModalDeclaration>({
  id: "modal",
  cardinality: "zero-or-many",
})(<Arguments extends Input, Answer>(kind: ModalKind<Arguments, Answer>) =>
  getTokenOfKind<() => ModalDeclaration<Arguments, Answer>>("modal", kind),
);

/**
 * The function that opens a modal, for its kind and then for the scopes of who opens it, who only reaches what
 * is declared in them.
 */
export const openModalInjectionToken = getInjectionToken2<() => OpenModal<never, unknown>>({
  id: "open-modal",
  cardinality: "zero-or-many",
})(<Arguments extends Input, Answer>(kind: ModalKind<Arguments, Answer>) =>
  getTokenOfKind<() => OpenModal<Arguments, Answer>>("open-modal", kind),
);

/** The declaration of a modal that can still be shown, for the id of its kind. */
export const presentableModalInjectionToken = getInjectionToken2<() => ModalDeclaration>({
  id: "presentable-modal",
  cardinality: "zero-or-many",
})((kindId: string) =>
  getInjectionToken2<() => ModalDeclaration>({
    id: `presentable-modal-${kindId}`,
    speciality: kindId,
    cardinality: "zero-or-one",
  })(),
);

export type ModalToPresent = {
  readonly kind: string;
  readonly kindId: string;
  readonly modal: ModalDeclaration;
  readonly input: Input;
};

/** Shows a modal in this window, and gives its answer. */
export const presentModalInjectionToken =
  getServiceInjectionToken<(modal: ModalToPresent) => Promise<unknown>>("present-modal");

/** Declares a modal, and what opens it. */
export const getModalInjectableBunch = <Arguments extends Input, Answer>({
  kind,
  ...modal
}: ModalDeclaration<Arguments, Answer> & { readonly kind: ModalKind<Arguments, Answer> }) =>
  getInjectableBunch({
    modal: getInjectable2({
      id: `modal-${kind}`,
      injectionToken: ({ scopeIds }) => modalInjectionToken.for(kind).for(scopeIds) as AnyToken,
      instantiate: () => () => modal,
    }),
    presentableModal: getInjectable2({
      id: `presentable-modal-${kind}`,
      injectionToken: ({ scopeIds }) =>
        presentableModalInjectionToken.for(getScopedKindId(kind, scopeIds)) as AnyToken,
      instantiate: () => () => modal,
    }),
    openModal: getInjectable2({
      id: `open-modal-${kind}`,
      injectionToken: ({ scopeIds }) => openModalInjectionToken.for(kind).for(scopeIds) as AnyToken,
      consumptions: [modalInjectionToken, presentModalInjectionToken],
      instantiate: (di) => {
        const presentModal = di.inject(presentModalInjectionToken)();
        const declared = di.inject(modalInjectionToken.for(kind).for(di.scopeIds))();
        const kindId = getScopedKindId(kind, di.scopeIds);

        return () =>
          (...input: Arguments) =>
            presentModal({ kind, kindId, modal: declared as ModalDeclaration, input });
      },
    }),
  });

/** Gives what opens the modals of a kind, to be registered beside them. */
export const getModalOpenerInjectable = <Arguments extends Input, Answer>(
  kind: ModalKind<Arguments, Answer>,
) =>
  getInjectable2({
    id: `opener-of-modal-${kind}`,
    consumptions: [openModalInjectionToken],
    instantiate: (di) => di.inject(openModalInjectionToken.for(kind).for(di.scopeIds)),
  });

type Responding = { readonly kind: string; readonly respond: (answer: unknown) => void };

export const contextForRespondingFromModal = createContext<Responding | undefined>(undefined);

/**
 * The function that closes the modal around a component, with the answer: `respond(name)`, or `respond()` to
 * cancel.
 */
export const useRespondFromModal = <Arguments extends Input, Answer>(
  kind: ModalKind<Arguments, Answer>,
): ((answer?: Answer | Promise<Answer | undefined>) => void) => {
  const responding = use(contextForRespondingFromModal);

  if (!responding) {
    throw new Error(`Tried to respond from modal "${kind}" while not inside a modal.`);
  }

  if (responding.kind !== kind) {
    throw new Error(
      `Tried to respond from modal "${kind}", but the modal being rendered in is "${responding.kind}".`,
    );
  }

  return responding.respond;
};
