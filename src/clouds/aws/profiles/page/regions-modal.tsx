/*
 * Lets the user choose in which AWS regions a profile's clusters are listed. The dialog starts
 * from the choice kept for the profile, changes a local copy as boxes are ticked, and writes it
 * back on saving. The kept choices are shared through the container under the profile's name, so a
 * save reaches whatever else reads them.
 */
import { sortBy, xor } from "es-toolkit";
import { runInAction } from "mobx";
import { useState } from "react";
import { listAwsRegionsInjectable, manualEksRegionsInjectionToken } from "#clouds/aws/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { LabelledCheckbox } from "#ui/components/inputs/labelled-checkbox.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Div, P } from "#ui/elements/elements.ts";

/** Answers true once the regions are chosen. */
const regionsModalKind = getModalKind<[profileName: string], true>()("aws-regions");

/** All regions of AWS. There are few, and they don't change while the application runs. */
export const awsRegionsInjectable = make("aws-regions", async (di) =>
  sortBy(await di.inject(listAwsRegionsInjectable)(), ["description"]),
);

const RegionsDialog = ({ input: [profileName] }: ModalProps<[profileName: string]>) => {
  const respond = useRespondFromModal(regionsModalKind);
  const regions = useInject(awsRegionsInjectable);
  const chosenRegions = useInject(manualEksRegionsInjectionToken);
  // Read once, when the dialog mounts; closing without saving therefore leaves the kept choice
  // alone. Each click passes through xor, which toggles one id: ["eu-north-1"] with "us-east-1"
  // gives both, and a second click on "us-east-1" takes it out again.
  const [chosen, setChosen] = useState(() => chosenRegions.get(profileName) ?? []);

  const save = () => {
    // An empty choice deletes the entry instead of keeping an empty list, so that no entry means
    // "no choice". The action lets MobX observers react once the change is complete.
    runInAction(() =>
      chosen.length > 0
        ? chosenRegions.set(profileName, chosen)
        : chosenRegions.delete(profileName),
    );
    respond(true);
  };

  return (
    <TitledModal
      title={`Regions of ${profileName}`}
      width={90}
      onClose={respond}
      action={<PrimaryButton $onClick={save}>Save</PrimaryButton>}
      $flex={{ direction: "vertical", gap: "m" }}
    >
      <P $font={{ lineHeight: "normal" }}>
        Clusters are listed in the regions that you choose here. Without a choice, in all that the
        profile's account has turned on, if the profile may list them.
      </P>
      <Div $style={{ display: "grid", gridTemplateColumns: "1fr 1fr", gap: "var(--unit)" }}>
        {regions.map(({ id, description }) => (
          <LabelledCheckbox
            key={id}
            label={`${description} · ${id}`}
            checked={chosen.includes(id)}
            $onClick={() => setChosen(xor(chosen, [id]))}
          />
        ))}
      </Div>
    </TitledModal>
  );
};

export const regionsModal = getModalInjectableBunch({
  kind: regionsModalKind,
  Component: RegionsDialog,
  // Closing without saving answers undefined, which the opener can tell from true.
  onClose: () => undefined,
  isForUserAlone: true,
});

export const openRegionsModalInjectable = getModalOpenerInjectable(regionsModalKind);
