/*
 * Asks the user before a local extension is uninstalled, and before one is turned on in place of
 * others of its name. Each question has a modal kind that ties together its component, the bunch
 * that registers it and the opener that resolves to the answer. The second question is reached
 * through a function that looks for twins first and opens the modal only if it finds some.
 */
import { provide } from "#core/container/injectable.ts";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { ConfirmationModal } from "#ui/components/modals/frame.tsx";
import { P } from "#ui/elements/elements.ts";
import { confirmTurningOnLocalExtensionInjectionToken } from "../contracts.ts";
import { findTwinsInjectable } from "./twins.ts";

export const uninstallLocalExtensionModalKind = getModalKind<
  [name: string, folder: string],
  boolean
>()("uninstall-local-extension");

const Uninstall = ({ input: [name, folder] }: ModalProps<[name: string, folder: string]>) => {
  const respond = useRespondFromModal(uninstallLocalExtensionModalKind);

  return (
    <ConfirmationModal
      title={`Uninstall ${name}?`}
      confirmLabel="Uninstall"
      destructive
      onConfirm={() => respond(true)}
      onCancel={() => respond(false)}
    >
      <P $font={{ forceWrap: true, lineHeight: "normal" }}>
        {name} will stop working in every window. Its files stay in {folder}: pick its package.json
        there to install it again.
      </P>
    </ConfirmationModal>
  );
};

export const uninstallLocalExtensionModalBunch = getModalInjectableBunch({
  kind: uninstallLocalExtensionModalKind,
  Component: Uninstall,
  // Closing the dialog without a button counts as a no, so nothing is uninstalled by dismissing
  // it.
  onClose: () => false,
});

export const openUninstallLocalExtensionModalInjectable = getModalOpenerInjectable(
  uninstallLocalExtensionModalKind,
);

/**
 * The twins are finished phrases that begin a sentence in the dialog. They also serve as React
 * keys, so they have to differ from each other.
 */
type TurningOn = [name: string, going: string, twins: readonly string[]];

const turnOnModalKind = getModalKind<TurningOn, boolean>()("turn-on-local-extension");

const TurnOn = ({ input: [name, going, twins] }: ModalProps<TurningOn>) => {
  const respond = useRespondFromModal(turnOnModalKind);
  const label = going === "installed" ? "Install" : "Enable";

  return (
    <ConfirmationModal
      title={`${label} your local ${name}?`}
      confirmLabel={label}
      onConfirm={() => respond(true)}
      onCancel={() => respond(false)}
    >
      {twins.map((twin) => (
        <P key={twin} $font={{ forceWrap: true, lineHeight: "normal" }}>
          {twin} is turned on. It will be turned off, as only one extension of a name can run.
        </P>
      ))}
    </ConfirmationModal>
  );
};

export const turnOnLocalExtensionModalBunch = getModalInjectableBunch({
  kind: turnOnModalKind,
  Component: TurnOn,
  onClose: () => false,
  isForUserAlone: true,
});

export const openTurnOnLocalExtensionModalInjectable = getModalOpenerInjectable(turnOnModalKind);

export const confirmTurningOnLocalExtensionInjectable = provide(
  confirmTurningOnLocalExtensionInjectionToken,
  (di) =>
    async ({ name, packageJsonPath, going }) => {
      // For the name notes, a twin of public origin becomes "notes from npm", and one in
      // /work/notes becomes "notes in /work/notes". The path is undefined for an extension that is
      // yet to be made.
      const twins = (await di.inject(findTwinsInjectable)(name, packageJsonPath)).map(
        ({ origin, directoryPath }) =>
          `${name} ${origin === "Public" ? "from npm" : `in ${directoryPath}`}`,
      );

      // Without twins the answer is yes and no dialog appears. The comparison with true turns any
      // other outcome of the modal into a no.
      return (
        twins.length === 0 ||
        (await di.inject(openTurnOnLocalExtensionModalInjectable)(name, going, twins)) === true
      );
    },
);
