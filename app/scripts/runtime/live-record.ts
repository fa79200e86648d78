/** A record made once whose members are read anew at every access, for what is asked on every frame. */
export function createLiveRecord<Members extends object>(
  readers: {
    [Name in keyof Members]: () => Members[Name];
  },
): Readonly<Members> {
  const record = {} as Members;
  for (const name of Object.keys(readers) as (keyof Members)[]) {
    Object.defineProperty(record, name, { enumerable: true, get: readers[name] });
  }
  return record;
}
