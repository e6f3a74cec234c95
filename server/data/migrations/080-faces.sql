-- The demo community's neighbours shared twelve pictures, which are gone. Each has an own one, under the number of the address.
UPDATE identities SET image = '/demo/faces/' || (substr(email, 7, instr(email, '@') - 7) - 1) || '.svg'
  FROM members WHERE members.id = identities.id AND email GLOB 'member[0-9]*@example.org' AND image GLOB '/demo/person-*';
