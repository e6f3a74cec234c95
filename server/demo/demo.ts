import { readSetting, writeSetting } from '../community/settings.ts'
import type { Database } from '../data/database.ts'
import { seedMembers } from './members.ts'
import type { Seed } from './seed.ts'
import { seedSettings } from './settings.ts'

/** One function per theme. Later ones find what earlier ones have made. */
const themes: ((seed: Seed) => void)[] = [seedSettings, seedMembers]

/** Fills an empty database; later starts let the untouched records keep their ages. */
export function prepareDemo(db: Database): void {
  db.transaction(() => {
    const now = Date.now()
    const filledAt = readSetting<number>(db, 'demo_clock')
    if (filledAt !== undefined) {
      moveDates(db, now - filledAt)
    } else if (db.value('SELECT 1 FROM members') === undefined) {
      for (const theme of themes) theme({ db, now })
    }
    writeSetting(db, 'demo_clock', now)
  })
}

function moveDates(db: Database, by: number): void {
}
