/*
 * Renders a path field with browse buttons beside it, and checks that the entered path exists.
 * Both ways of changing the path end in the caller's setValue: typing through the input's
 * onChange, and browsing through the dialog that browse opens. The component keeps no text of its
 * own. The buttons and validators come from two injectables, which PathInput calls anew on each
 * render with the current kinds and value.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { openPathPickingDialogInjectionToken } from "#core/desktop-operations/contracts.ts";
import { pathExistsInjectable } from "#storage/file-system/contracts.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import { Div } from "#ui/elements/elements.ts";
import { Input } from "./input.tsx";
import type { InputValidator } from "./input-props.ts";

type PathKind = "file" | "directory";

type FileFilter = { readonly name: string; readonly extensions: readonly string[] };

/**
 * The tooltips of these two differ because they can stand side by side, and their kinds differ
 * because PathInput uses the kind as the React key.
 */
const fileButton = { kind: "file", material: "description", tooltip: "Browse for a file" } as const;
const folderButton = {
  kind: "directory",
  material: "folder",
  tooltip: "Browse for a folder",
} as const;
const plainButton = { kind: "file", material: "folder", tooltip: "Browse" } as const;

export const pathInputBrowsingInjectable = getInjectable2({
  id: "path-input-browsing",
  consumptions: [openPathPickingDialogInjectionToken],
  instantiate: (di) => {
    const openPathPickingDialog = di.inject(openPathPickingDialogInjectionToken)();

    return () => ({
      browseButtonsFor: (kinds: readonly PathKind[]) => {
        // Without "directory" there is one button with the plain tooltip, even for an empty list.
        // For ["file", "directory"] there are two, files first, and for ["directory"] just the
        // folder button.
        if (!kinds.includes("directory")) {
          return [plainButton];
        }

        return kinds.includes("file") ? [fileButton, folderButton] : [folderButton];
      },

      browse: async ({
        kind,
        fileFilter,
        setValue,
      }: {
        readonly kind: PathKind;
        readonly fileFilter: FileFilter;
        readonly setValue: (path: string) => void;
      }) => {
        // The filter goes along only when files are picked and it has extensions. With an empty
        // fileExtensions the dialog gets no filters, rather than one that names no extension.
        const { canceled, paths } = await openPathPickingDialog(
          kind === "directory"
            ? { properties: ["openDirectory"] }
            : {
                properties: ["openFile"],
                filters: fileFilter.extensions.length > 0 ? [fileFilter] : [],
              },
        );
        // Just the first path counts. A cancelled dialog or an empty list leaves the value as it
        // was, since setValue isn't called.
        const [path] = paths;

        if (!canceled && path) {
          setValue(path);
        }
      },
    });
  },
});

/** A validator for inputs that take the path of something that is there. */
export const isPathInputValidatorInjectable = getInjectable2({
  id: "is-path-input-validator",
  instantiate: (di) => {
    const pathExists = di.inject(pathExistsInjectable)();

    return (): InputValidator => ({
      message: "This path does not exist",
      debounce: 100,
      validate: (path) => pathExists(path),
    });
  },
});

export const pathInputValidatorsInjectable = getInjectable2({
  id: "path-input-validators",
  instantiate: (di) => {
    const isPath = di.inject(isPathInputValidatorInjectable)();

    // An empty field isn't looked up, so it shows no error about a missing path. The array is new
    // on each call but holds the same isPath object, which lets useValidation recognise the list
    // by its items and keep its debounced validator between renders.
    return () => (path: string) => (path === "" ? [] : [isPath]);
  },
});

export type PathInputProps = {
  readonly value: string;
  readonly setValue: (path: string) => void;
  /** Also names the kind of file in the dialog. */
  readonly placeholder: string;
  /** Without the dot: "tgz". */
  readonly fileExtensions: readonly string[];
  /** What the user can browse for: files unless given. */
  readonly pathKinds?: readonly PathKind[] | undefined;
  readonly "data-testid"?: string | undefined;
};

const files: readonly PathKind[] = ["file"];

/** Takes the path of a file or folder, which the user types or browses for. */
export const PathInput = ({
  value,
  setValue,
  placeholder,
  fileExtensions,
  pathKinds = files,
  ...props
}: PathInputProps) => {
  const { browseButtonsFor, browse } = useInject(pathInputBrowsingInjectable);
  const getValidators = useInject(pathInputValidatorsInjectable);
  const fileFilter = { name: placeholder, extensions: fileExtensions };

  return (
    <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
      <Input
        theme="round-black"
        placeholder={placeholder}
        value={value}
        onChange={setValue}
        validators={getValidators(value)}
        {...props}
      />
      {browseButtonsFor(pathKinds).map(({ kind, material, tooltip }) => (
        <Icon
          key={kind}
          material={material}
          $tooltip={tooltip}
          aria-label={tooltip}
          onClick={() => browse({ kind, fileFilter, setValue })}
        />
      ))}
    </Div>
  );
};
