/** Signs in the members of the demo community, and nobody else. */
export const demoCode = 'merrow';
export const demoMember = 'asha@example.org';
