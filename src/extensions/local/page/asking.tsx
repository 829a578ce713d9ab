import { provide } from "#core/container/injectable.ts";
import {
  combineInstalledExtensionRecords,
  installedExtensionRecordsInjectionToken,
  turnedOnTwinOf,
} from "#extensions/installed/contracts.ts";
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
  onClose: () => false,
});

export const openUninstallLocalExtensionModalInjectable = getModalOpenerInjectable(
  uninstallLocalExtensionModalKind,
);

const turnOnModalKind = getModalKind<[name: string, going: string], boolean>()(
  "turn-on-local-extension",
);

const TurnOn = ({ input: [name, going] }: ModalProps<[name: string, going: string]>) => {
  const respond = useRespondFromModal(turnOnModalKind);
  const label = going === "installed" ? "Install" : "Enable";

  return (
    <ConfirmationModal
      title={`${label} your local ${name}?`}
      confirmLabel={label}
      onConfirm={() => respond(true)}
      onCancel={() => respond(false)}
    >
      <P $font={{ forceWrap: true, lineHeight: "normal" }}>
        {name} from npm is turned on. It will be turned off, as only one of the two can run.
      </P>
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
    async ({ name, uiOrigin, going }) => {
      const records = await combineInstalledExtensionRecords(
        di.injectMany(installedExtensionRecordsInjectionToken),
      );
      const twin = turnedOnTwinOf(records.get(), name, "Local");

      if (!twin) {
        return true;
      }

      const goesOn = await di.inject(openTurnOnLocalExtensionModalInjectable)(name, going);

      if (goesOn) {
        await twin.setDisabled?.(true, uiOrigin);
      }

      return goesOn === true;
    },
);
