import { type ComponentProps, type Ref, useImperativeHandle, useRef } from "react";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";

export type SelectedFile = {
  readonly file: File;
  /** The text of the file, where it is asked for. */
  readonly data?: string;
  /** Why the file could not be read. */
  readonly error?: string;
};

export type FileInputProps = Omit<ComponentProps<"input">, "ref"> & {
  readonly ref?: Ref<{ readonly selectFiles: () => void }> | undefined;
  readonly onSelectFiles: (...files: readonly SelectedFile[]) => void;
  readonly readAsText?: boolean | undefined;
};

/** Lets a button open the system's file chooser: `<FileInput ref={files} onSelectFiles={upload} />` */
export const FileInput = ({ ref, onSelectFiles, readAsText, ...props }: FileInputProps) => {
  const input = useRef<HTMLInputElement>(null);
  useImperativeHandle(ref, () => ({ selectFiles: () => input.current?.click() }));

  return (
    <input
      type="file"
      style={{ position: "absolute", display: "none" }}
      {...props}
      ref={input}
      onChange={async ({ currentTarget }) => {
        const files = [...(currentTarget.files ?? [])];
        // So that the same file can be chosen again.
        currentTarget.value = "";

        if (files.length > 0) {
          onSelectFiles(
            ...(readAsText
              ? await Promise.all(files.map(readFile))
              : files.map((file) => ({ file }))),
          );
        }
      }}
    />
  );
};

const readFile = async (file: File): Promise<SelectedFile> => {
  try {
    return { file, data: await file.text() };
  } catch (error) {
    return { file, error: formatUnknownError(error) };
  }
};
