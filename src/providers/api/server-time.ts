/** The server's clock beside the phone's, which may be hours off. */
let difference = 0;

/** Each answer says when it was given. */
export function noteServerTime({ headers }: Response): void {
  const time = Date.parse(headers.get('date') ?? '');
  if (time) difference = time - Date.now();
}

export const serverTime = (): number => Date.now() + difference;
