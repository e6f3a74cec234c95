/** Stands in for a geocoder: a few places with the position of each. */
const places: [name: string, latitude: number, longitude: number][] = [
  ['Indiranagar, Bengaluru, Karnataka, India', 12.972, 77.641],
  ['Koramangala, Bengaluru, Karnataka, India', 12.935, 77.624],
  ['Jayanagar, Bengaluru, Karnataka, India', 12.925, 77.594],
  ['Phase 1, Whitefield, Bengaluru, Karnataka, India', 12.97, 77.75],
  ['Bengaluru, Karnataka, India', 12.972, 77.595],
  ['Mysuru, Karnataka, India', 12.296, 76.639],
  ['Bandra, Mumbai, Maharashtra, India', 19.06, 72.836],
  ['Andheri, Mumbai, Maharashtra, India', 19.114, 72.87],
  ['Mumbai, Maharashtra, India', 19.076, 72.878],
  ['Kothrud, Pune, Maharashtra, India', 18.507, 73.807],
  ['Pune, Maharashtra, India', 18.52, 73.857],
  ['Nagpur, Maharashtra, India', 21.146, 79.088],
  ['Adyar, Chennai, Tamil Nadu, India', 13.001, 80.257],
  ['Mylapore, Chennai, Tamil Nadu, India', 13.034, 80.268],
  ['Chennai, Tamil Nadu, India', 13.083, 80.271],
  ['Coimbatore, Tamil Nadu, India', 11.017, 76.956],
  ['Banjara Hills, Hyderabad, Telangana, India', 17.415, 78.435],
  ['Hyderabad, Telangana, India', 17.385, 78.487],
  ['Visakhapatnam, Andhra Pradesh, India', 17.687, 83.218],
  ['Kowdiar, Thiruvananthapuram, Kerala, India', 8.524, 76.959],
  ['Fort Kochi, Kochi, Kerala, India', 9.966, 76.242],
  ['Kochi, Kerala, India', 9.931, 76.267],
  ['Salt Lake, Kolkata, West Bengal, India', 22.58, 88.418],
  ['Kolkata, West Bengal, India', 22.573, 88.364],
  ['Hazratganj, Lucknow, Uttar Pradesh, India', 26.85, 80.945],
  ['Varanasi, Uttar Pradesh, India', 25.318, 82.974],
  ['Model Town, Ludhiana, Punjab, India', 30.888, 75.838],
  ['Amritsar, Punjab, India', 31.634, 74.872],
  ['Malviya Nagar, Jaipur, Rajasthan, India', 26.854, 75.817],
  ['Udaipur, Rajasthan, India', 24.585, 73.713],
  ['Navrangpura, Ahmedabad, Gujarat, India', 23.037, 72.561],
  ['Bhopal, Madhya Pradesh, India', 23.26, 77.413],
  ['Bhubaneswar, Odisha, India', 20.296, 85.825],
  ['Guwahati, Assam, India', 26.145, 91.736],
  ['Hauz Khas, New Delhi, India', 28.549, 77.2],
  ['New Delhi, India', 28.614, 77.209],
  ['Chandigarh, India', 30.733, 76.779],
  ['Goa, India', 15.3, 74.124],
  ['India', 22, 79],
  ['Singapore', 1.352, 103.82],
];

export interface Place {
  place_id: string;
  formatted_address: string;
  geometry: { location: { lat: number; lng: number } };
}

/**
 * Ids count the rows from 1, so Bengaluru itself is place-5. A row put in front of others shifts
 * their ids, and an id kept from before would then mean another place; new rows belong at the end.
 */
const all = places.map(([formatted_address, lat, lng], index): Place => ({
  place_id: `place-${index + 1}`,
  formatted_address,
  geometry: { location: { lat, lng } },
}));

/**
 * Finds the text anywhere in the address and keeps the order of the table, not the best match
 * first: "pune" gives Kothrud before Pune itself. An empty text matches everything and so returns
 * the first eight rows.
 */
export function placesNamed(text: string, most = 8): Place[] {
  const wanted = text.trim().toLowerCase();
  return all.filter(place => place.formatted_address.toLowerCase().includes(wanted)).slice(0, most);
}

/**
 * Compares the whole id, capitals included, and gives undefined for one that isn't in the table.
 */
export function placeWithId(id: string): Place | undefined {
  return all.find(place => place.place_id === id);
}

/** On a map as flat as this, degrees of longitude count for less the further from the equator they lie. */
export function nearestPlace(latitude: number, longitude: number): Place {
  // The factor is 1 at the equator and 0.5 at 60 degrees. Math.cos wants radians, hence the
  // division by 180.
  const narrowing = Math.cos((latitude * Math.PI) / 180);
  // The result is in degrees of latitude, not kilometres, which is enough for comparing. All
  // places share the factor of the point asked for.
  const distance = ({ geometry: { location } }: Place) =>
    Math.hypot(location.lat - latitude, (location.lng - longitude) * narrowing);
  // There is no greatest distance, so a point far from every row still gets a place. On a tie the
  // earlier row stays. Without a starting value reduce throws on an empty table. For 12.97, 77.6
  // Bengaluru is about 0.005 away and Indiranagar 0.04, so the city wins.
  return all.reduce((nearest, place) => (distance(place) < distance(nearest) ? place : nearest));
}
